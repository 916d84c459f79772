/*
 * Sends messages and fetches single ones. Sending checks membership, then whether the room may be
 * written to, then whether the id is known, then the thread; only after that does post make the
 * message, so a refusal leaves nothing behind. Fetching needs no membership, only a room that the
 * caller can read.
 */
import { joinedRoom, readableRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { asRecord, requireText } from '../calls/params';
import { post } from '../live/posting';
import type { Room, Subscription } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

export function addMessages(services: Services) {
  const { calls } = services;

  calls.rest('POST chat.sendMessage', ({ workspace, user, body }) => {
    const given = asRecord(body.message);
    const { room, subscription } = joinedRoom(workspace, user, given.rid);
    const isEncrypted = given.t === 'e2e';
    requireWritable(workspace, room, subscription, isEncrypted);

    const { messages } = workspace;
    const _id = typeof given._id === 'string' && given._id ? given._id : undefined;
    const known = _id ? messages.get(_id) : undefined;
    // The answer to the first try got lost: the message is here, and stays a single one.
    if (known?.rid === room._id && known.u._id === user._id) return { message: known };
    // The same id from another sender or in another room is no second try, so the stored message
    // is not given out.
    if (known) throw new CallError('error-invalid-message', 'The id is taken by another message');

    const tmid = threadIn(workspace, room, given.tmid);
    // A missing value spreads to nothing, so its fields are absent rather than undefined. tshow
    // goes along only with a thread, and only a real true sets it.
    const message = post(services, workspace, room, user, {
      msg: requireText(given, 'msg'),
      ...(_id && { _id }),
      ...(tmid && { tmid, tshow: given.tshow === true }),
      ...(isEncrypted && { t: 'e2e', e2e: 'pending' }),
    });
    return { message };
  });

  calls.rest('GET chat.getMessage', ({ workspace, user, query }) => {
    const message = workspace.messages.get(query.get('msgId') ?? '');
    if (!message) throw new CallError('error-message-not-found', 'The message does not exist');
    // Called for its refusal alone; the room it returns is not needed.
    readableRoom(workspace, user, message.rid);
    return { message: workspace.messages.seenBy(user, message) };
  });
}

/** Id of the thread that a message answers, if it answers one. */
export function threadIn({ messages }: Workspace, room: Room, tmid: unknown): string | undefined {
  if (tmid === undefined || tmid === null || tmid === '') return undefined;
  const thread = messages.get(String(tmid));
  // A thread from another room is treated like an unknown one, so answers stay in the room of
  // their thread.
  if (thread?.rid === room._id) return thread._id;
  throw new CallError('error-invalid-message', 'There is no such thread in this room');
}

/** In rooms for announcements only some may write, and into an encrypted room nothing goes in clear. */
export function requireWritable(
  { permissions, users }: Workspace,
  room: Room,
  subscription: Subscription,
  isEncrypted = false,
) {
  // The rights check needs the whole user. Where none is found, a restricted room refuses.
  const user = users.get(subscription.u._id);
  // The order decides which error is told: in an archived room, a muted member hears that it is
  // archived.
  if (room.archived) throw notAllowed('The room is archived');
  if (room.muted?.includes(subscription.u.username)) {
    throw new CallError('You_have_been_muted', 'You have been muted and cannot speak in this room');
  }
  if (subscription.blocker || subscription.blocked) {
    throw new CallError('room_is_blocked', 'This room is blocked');
  }
  const isRestricted = room.ro || room.broadcast;
  if (isRestricted && !(user && permissions.allows('post-readonly', user, subscription))) {
    throw notAllowed("You can't send messages because the room is readonly.");
  }
  // As isEncrypted is false by default, a caller who leaves it out is refused in encrypted rooms.
  if (room.encrypted && !isEncrypted) throw notAllowed('This room takes encrypted messages only');
}
