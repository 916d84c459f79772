import i18n from '@/i18n';
import { isFDroidBuild } from '@/platform/buildSettings';
import { push } from '@/platform/push';

import type { ServerContext } from '../context';

let deviceToken: string | undefined;

export const getDeviceToken = () => deviceToken;

/** Has the server send its notifications to this device. */
export async function registerDevice({ client }: ServerContext) {
  if (isFDroidBuild) return;
  // A phone without its maker's push service has none.
  deviceToken = await push.requestToken(i18n.t('Messages')).catch(() => undefined);
  await client.registerPushToken(deviceToken);
}
