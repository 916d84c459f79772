import { Reply } from '../calls/reply';
import { isOnDuty } from '../workspace/desk';
import { isNews } from '../workspace/messages';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

/** What a notification says of the last message that somebody else wrote to the user, or to the queue as an agent's. */
export function describeNews({ rooms, messages, desk }: Workspace, user: User) {
  const waiting = isOnDuty(user) ? desk.queueOf(user) : [];
  const received = [...rooms.subscriptionsOf(user._id), ...waiting]
    .flatMap(({ rid }) => messages.inRoom(rid))
    .filter((message) => isNews(message) && !message.tmid && message.u._id !== user._id);
  const last = received.reduce((latest, message) => (message.ts > latest.ts ? message : latest));
  const { t: type, name, fname } = rooms.get(last.rid)!;
  return {
    rid: last.rid,
    type,
    name: name ?? fname,
    sender: last.u,
    messageId: last._id,
    messageType: last.t,
  };
}

/** Browsers get no notifications from here: this page hands an opened one to the app on the other pages. */
export function pushPage(payload: object): Reply {
  const data = JSON.stringify({ ejson: JSON.stringify(payload) }).replace(/</g, '\\u003c');
  const page = `<!doctype html><meta charset="utf-8"><title>通知</title><p>通知已打开</p>
<script>new BroadcastChannel('push').postMessage(${data})</script>\n`;
  return new Reply(200, { 'Content-Type': 'text/html; charset=utf-8' }, page);
}
