import { parse } from '@/client/ejson';
import { LINK_KINDS } from '@/lib/rooms';
import { isFDroidBuild } from '@/platform/buildSettings';
import { push } from '@/platform/push';
import type { PushData } from '@/platform/push.types';
import { store } from '@/store';
import { deepLinkingOpen } from '@/store/actions/deepLinking';
import type { LinkParams } from '@/store/types';

type Payload = {
  host: string;
  rid?: string;
  name?: string;
  sender?: { username?: string; name?: string };
  /** Of the room. */
  type: string;
  messageType?: string;
  messageId?: string;
};

function nameRoom({ type, name, sender }: Payload): string | undefined {
  if (type === 'd') return sender!.username;
  return type === 'l' ? sender!.name : name;
}

/** Opening a notification leads where a link to its message would. Throws when it doesn't say where. */
function toLink(data: PushData): LinkParams {
  const payload = parse(String(data.ejson)) as Payload;
  const { host, rid, type, messageType, messageId } = payload;
  const kind = LINK_KINDS[type];
  if (!kind || typeof host !== 'string') throw new Error('It names no room');
  const path = `${kind}/${nameRoom(payload) ?? ''}`;
  return { host, rid, messageId, path, ...(messageType === 'jitsi_call_started' && { isCall: true }) };
}

/** Answers whether the notification leads anywhere. */
export function onNotification(data: PushData | undefined): boolean {
  if (!data) return false;
  let link: LinkParams;
  try {
    link = toLink(data);
  } catch {
    return false;
  }
  store.dispatch(deepLinkingOpen(link, true));
  return true;
}

/** Answers the notification that opened the app, if one did. */
export async function initializePushNotifications() {
  if (isFDroidBuild) return undefined;
  push.resetBadge();
  return push.start(onNotification);
}
