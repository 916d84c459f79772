import type { Services } from '../domains/services';
import type { NewMessage } from '../workspace/messages';
import type { Message, Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

/** Posts a message and tells everybody whom it concerns. */
export function post(
  { news }: Services,
  workspace: Workspace,
  room: Room,
  sender: User,
  given: NewMessage,
): Message {
  const { messages, rooms } = workspace;
  const message = messages.post(room, sender, given);
  news.message(message);
  const thread = message.tmid ? messages.get(message.tmid) : undefined;
  if (thread) news.message(thread);
  const announcement = messages.inRoom(room.prid ?? '').find(({ drid }) => drid === room._id);
  if (announcement) news.message(announcement);

  news.room(workspace, room);
  for (const subscription of rooms.subscriptionsIn(room._id)) {
    if (subscription._updatedAt !== message.ts) continue;
    news.subscription(subscription);
    const recipient = workspace.users.get(subscription.u._id);
    if (recipient && wantsNotification(recipient, subscription, message)) {
      news.toUser(recipient._id, 'notification', notification(room, subscription, message));
    }
  }
  return message;
}

function wantsNotification(recipient: User, { t }: Subscription, { u, mentions }: Message): boolean {
  if (recipient._id === u._id || recipient.status === 'busy') return false;
  const wanted = recipient.preferences.desktopNotifications;
  if (wanted === 'nothing') return false;
  const isMeant = t === 'd' || mentions.some(({ _id }) => ['all', 'here', recipient._id].includes(_id));
  return wanted !== 'mentions' || isMeant;
}

function notification({ t, name, prid }: Room, subscription: Subscription, message: Message) {
  const text = message.msg || (message.attachments?.[0]?.title ?? '');
  return {
    title: t === 'd' ? message.u.name : subscription.fname,
    text: t === 'd' ? text : `${message.u.name}: ${text}`,
    payload: {
      _id: message._id,
      rid: message.rid,
      tmid: message.tmid,
      sender: message.u,
      type: t,
      name,
      prid,
      message: { msg: message.msg, t: message.t },
    },
  };
}
