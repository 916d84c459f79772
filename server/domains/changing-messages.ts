/*
 * Edits and deletes messages over REST. Both calls first find the message in a room that the user
 * has joined, then weigh permissions, workspace settings and the message's age. Only after that do
 * they change the store, and then they tell the clients, including those who see the message as a
 * room's last one.
 */
import { joinedRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { requireText } from '../calls/params';
import { isWritten } from '../workspace/messages';
import type { Message, Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

const MINUTE = 60_000;

export function addChangingMessages({ calls, news, streams }: Services) {
  calls.rest('POST chat.update', ({ workspace, user, body }) => {
    const { message, room, subscription } = asked(workspace, user, body);
    const { permissions, settings, messages } = workspace;
    // This permission lifts all three limits below: authorship, the setting and the age.
    if (!permissions.allows('edit-message', user, subscription)) {
      if (!isOwn(message, user) || !settings.get('Message_AllowEditing')?.value) {
        throw new CallError('error-action-not-allowed', 'Message editing not allowed');
      }
      if (isTooOld(workspace, message, 'Message_AllowEditing_BlockEditInMinutes')) {
        throw new CallError('error-message-editing-blocked', 'Message editing is blocked');
      }
    }
    // Holds for everybody, also for those with the permission above.
    if (!isWritten(message)) throw notAllowed();
    messages.edit(message, requireText(body, 'text'), user);
    news.message(message);
    if (room.lastMessage === message) news.room(workspace, room);
    return { message: messages.seenBy(user, message) };
  });

  calls.rest('POST chat.delete', ({ workspace, user, body }) => {
    const { message, room, subscription } = asked(workspace, user, body);
    const { permissions, settings, messages } = workspace;
    // Lifts every limit, the age included. The weaker 'delete-message' opens other people's
    // messages but is still bound by the age.
    if (!permissions.allows('force-delete-message', user, subscription)) {
      const mayDeleteOwn = isOwn(message, user) && settings.get('Message_AllowDeleting')?.value;
      if (!mayDeleteOwn && !permissions.allows('delete-message', user, subscription)) {
        throw new CallError('error-action-not-allowed', 'Not allowed');
      }
      if (isTooOld(workspace, message, 'Message_AllowDeleting_BlockDeleteInMinutes')) {
        throw new CallError('error-message-deleting-blocked', 'Message deleting is blocked');
      }
    }
    // Has to be read before the removal, after which the room may have another last message.
    const wasLast = room.lastMessage === message;
    messages.remove(room, message);
    streams.emit('stream-notify-room', `${room._id}/deleteMessage`, { _id: message._id });
    // A deleted reply changes its thread, so the message that began the thread is sent out again.
    const thread = messages.get(message.tmid ?? '');
    if (thread) news.message(thread);
    if (wasLast) news.room(workspace, room);
    return { _id: message._id, ts: Date.now(), message: { _id: message._id, rid: room._id, u: message.u } };
  });
}

function asked(
  workspace: Workspace,
  user: User,
  body: Record<string, unknown>,
): { message: Message; room: Room; subscription: Subscription } {
  const member = joinedRoom(workspace, user, body.roomId);
  // The message is looked up by its id alone, so the next line has to make sure that it belongs to
  // the joined room. Otherwise membership in one room would open the messages of all.
  const message = workspace.messages.get(requireText(body, 'msgId'));
  if (message?.rid === member.room._id) return { message, ...member };
  throw new CallError('error-message-not-found', 'The room has no such message');
}

const isOwn = ({ u }: Message, { _id }: User) => u._id === _id;

/** A limit of 0 minutes is none. */
function isTooOld({ settings }: Workspace, { ts }: Message, limit: string): boolean {
  // A setting that is missing or no number becomes NaN, which is not above 0 and so sets no limit
  // either.
  const minutes = Number(settings.get(limit)?.value);
  // With a limit of 5, a message is too old from 300,000 milliseconds on, the exact moment
  // included.
  return minutes > 0 && Date.now() - ts.getTime() >= minutes * MINUTE;
}
