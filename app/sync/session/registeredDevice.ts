import i18n from '@/i18n';
import { isFDroidBuild } from '@/platform/buildSettings';
import { push } from '@/platform/push';

import type { ServerContext } from '../context';

let deviceToken: string | undefined;

export const getDeviceToken = () => deviceToken;

let request: Promise<string | undefined> | undefined;

/** The user may be asked meanwhile, so there is one request at a time. Without a network, or its maker's service, it fails. */
function requestToken() {
  request ??= push
    .requestToken(i18n.t('Messages'))
    .catch(() => undefined)
    .finally(() => {
      request = undefined;
    });
  return request;
}

const registered = new WeakSet<ServerContext>();

/** Has the server send its notifications to this device. Where that fails, the next connection tries again. */
export async function registerDevice(context: ServerContext) {
  if (isFDroidBuild || registered.has(context)) return;
  deviceToken ??= await requestToken();
  await context.client.registerPushToken(deviceToken);
  if (deviceToken) registered.add(context);
}
