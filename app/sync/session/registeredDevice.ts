import i18n from '@/i18n';
import { oneFor } from '@/lib/oneFor';
import { isFDroidBuild } from '@/platform/buildSettings';
import { push } from '@/platform/push';

import type { ServerContext } from '../context';

let deviceToken: string | undefined;

export const getDeviceToken = () => deviceToken;

/** Asked for once, as the user may be asked too. A phone without its maker's push service has none. */
const requestToken = oneFor((_: ServerContext) =>
  push.requestToken(i18n.t('Messages')).catch(() => undefined),
);

const registered = new WeakSet<ServerContext>();

/** Has the server send its notifications to this device. Where that fails, the next connection tries again. */
export async function registerDevice(context: ServerContext) {
  if (isFDroidBuild || registered.has(context)) return;
  deviceToken = await requestToken(context);
  await context.client.registerPushToken(deviceToken);
  registered.add(context);
}
