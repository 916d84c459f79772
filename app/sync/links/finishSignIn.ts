import type { LinkParams } from '@/store/types';

/** Takes a link with which another service ends a sign-in. This app began none, so there is none to end. */
export async function finishSignIn(_link: LinkParams): Promise<void> {}
