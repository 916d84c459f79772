/*
 * Takes a new message from storing to desktop notification. The message is stored and translated
 * before anything is sent, so clients receive it complete; then the messages that refer to it, the
 * room and the touched subscriptions follow. Whether a member is notified depends on their
 * account, their subscription and the message together.
 */
import type { Services } from '../domains/services';
import type { NewMessage } from '../workspace/messages';
import { addTranslations } from '../workspace/translations';
import type { Author, Message, Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

/** Posts a message and tells everybody whom it concerns. */
export function post(
  { news }: Services,
  workspace: Workspace,
  room: Room,
  sender: Author,
  given: NewMessage,
): Message {
  const { messages, rooms } = workspace;
  // Messages with a type t get no unread mark, nor do others unless the setting is exactly true;
  // the key is then left out instead of being set to false.
  const showsReading = !given.t && workspace.settings.get('Message_Read_Receipt_Enabled')?.value === true;
  const message = messages.post(room, sender, { ...given, ...(showsReading && { unread: true }) });
  const readers = rooms.subscriptionsIn(room._id).filter(({ autoTranslate }) => autoTranslate);
  addTranslations(message, ...readers.map(({ autoTranslateLanguage = '' }) => autoTranslateLanguage));
  news.message(message);
  // A reply also sends its thread's first message again, so that clients get that one's present
  // state.
  const thread = message.tmid ? messages.get(message.tmid) : undefined;
  if (thread) news.message(thread);
  // For a discussion, the message in the parent room whose drid names this room is sent again too.
  const announcement = messages.inRoom(room.prid ?? '').find(({ drid }) => drid === room._id);
  if (announcement) news.message(announcement);

  news.room(workspace, room);
  for (const subscription of rooms.subscriptionsIn(room._id)) {
    // Dates are compared as objects here, not by their time. Only a subscription that holds the
    // very Date of message.ts passes, so copying that date while storing would silence this loop.
    // The news then puts a new Date in its place.
    if (subscription._updatedAt !== message.ts) continue;
    news.subscription(subscription);
    const recipient = workspace.users.get(subscription.u._id);
    if (recipient && wantsNotification(recipient, subscription, message)) {
      news.toUser(recipient._id, 'notification', notification(room, subscription.fname, message));
    }
  }
  return message;
}

/** What the member chose for the room goes before what holds for all rooms. */
function wantsNotification(recipient: User, subscription: Subscription, { u, mentions }: Message): boolean {
  if (recipient._id === u._id || recipient.status === 'busy') return false;
  const { t, disableNotifications, muteGroupMentions, ignored, desktopNotifications } = subscription;
  const general = recipient.preferences.desktopNotifications;
  // With "all" for the account and "mentions" for the room, "mentions" wins; an unset or "default"
  // room choice falls back to the account's.
  const wanted = !desktopNotifications || desktopNotifications === 'default' ? general : desktopNotifications;
  if (disableNotifications || ignored?.includes(u._id) || wanted === 'nothing') return false;
  // Group mentions carry the ids "all" and "here". Once muted, only the member's own id counts.
  const names = muteGroupMentions ? [recipient._id] : ['all', 'here', recipient._id];
  // In a direct room everything is meant for the recipient, so "mentions" holds nothing back
  // there.
  const isMeant = t === 'd' || mentions.some(({ _id }) => names.includes(_id));
  return wanted !== 'mentions' || isMeant;
}

function describe({ t, msg, attachments }: Message): string {
  if (t === 'jitsi_call_started') return '发起了通话';
  return msg || (attachments?.[0]?.title ?? '');
}

export function notification({ t, name, prid }: Room, fname: string | undefined, message: Message) {
  // A direct room is titled with the sender's name, so the text goes without it; elsewhere the
  // title is the member's own name for the room and the text starts with the sender.
  const text = describe(message);
  return {
    title: t === 'd' ? message.u.name : fname,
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
