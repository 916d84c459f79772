import type { Platform } from './build';

/** A notification of a direct message, as each system hands it over. */
export function notify(platform: Platform, host: string, username: string) {
  const sent = { ejson: JSON.stringify({ host, type: 'd', sender: { username } }) };
  const trigger = platform === 'ios' ? { payload: sent } : { remoteMessage: { data: sent } };
  return { notification: { request: { identifier: username, content: { data: {} }, trigger } } };
}
