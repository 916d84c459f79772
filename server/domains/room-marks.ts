/*
 * Changes the caller's own subscription to a room in place and then announces it with
 * `news.subscription`. The handlers obtain the subscription from `joinedRoom`. Reading a room
 * reaches further than the other marks: it also notes the time of reading, and it may take the
 * unread marks off messages, which concerns the other members.
 */
import { joinedRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import { isWritten } from '../workspace/messages';
import { clearUnreadMarks } from './read-receipts';
import type { Services } from './services';

/** What users set on their own view of a room: favourite, read, unread, hidden. */
export function addRoomMarks(services: Services) {
  const { calls, news } = services;

  calls.rest('POST rooms.favorite', ({ workspace, user, body }) => {
    const { subscription } = joinedRoom(workspace, user, body.roomId);
    if (typeof body.favorite !== 'boolean') {
      throw new CallError('error-invalid-params', 'The parameter "favorite" must be true or false');
    }
    subscription.f = body.favorite;
    news.subscription(subscription);
  });

  calls.rest('POST subscriptions.read', ({ workspace, user, body }) => {
    const { subscription } = joinedRoom(workspace, user, body.rid);
    // Threads stay unread until they are opened themselves.
    const { tunread, tunreadUser } = subscription;
    workspace.readings.note(subscription, new Date());
    workspace.messages.markRead(subscription);
    // `markRead` works on this same subscription, so the thread marks saved above are put back
    // after it. One unread thread keeps the alert on, none turns it off.
    Object.assign(subscription, { tunread, tunreadUser, alert: tunread.length > 0 });
    news.subscription(subscription);
    // Compares the `ls` of each member in a message's audience with the message's time, so this
    // reading must have been recorded before.
    clearUnreadMarks(services, workspace, subscription.rid);
  });

  /** Unread from one message on, or from the last one in the room. */
  calls.rest('POST subscriptions.unread', ({ workspace, user, body }) => {
    const { messages } = workspace;
    const { _id } = asRecord(body.firstUnreadMessage);
    // Without a message id, the search runs backwards to the last message that passes `isWritten`
    // and is not a reply in a thread.
    const first = _id
      ? messages.get(String(_id))
      : messages.inRoom(String(body.roomId)).findLast((message) => isWritten(message) && !message.tmid);
    // The room of the message counts before the `roomId` that was sent. This comes before the
    // missing message is reported, so the access check applies in an empty room too.
    const { subscription } = joinedRoom(workspace, user, first?.rid ?? body.roomId);
    if (!first) throw new CallError('error-no-message-for-unread', 'There are no messages to mark unread');
    // `ls` goes back to the time of the message, and `open` brings back a room that had been
    // closed.
    Object.assign(subscription, { ls: first.ts, alert: true, open: true });
    news.subscription(subscription);
  });

  calls.rest('POST groups.open', ({ workspace, user, body }) => {
    // The name is looked up only when no id was sent.
    const id = body.roomId ?? workspace.rooms.named(String(body.roomName))?._id;
    const { room, subscription } = joinedRoom(workspace, user, id);
    if (room.t !== 'p') throw new CallError('error-room-not-found', 'This is not one of the groups');
    if (subscription.open) {
      throw new CallError(
        'error-room-open',
        `The private group, ${room.name}, is already open to the sender`,
      );
    }
    subscription.open = true;
    news.subscription(subscription);
  });

  // Makes one closing route for each family, bound to its room type: `im.close` accepts a room of
  // type "d" and refuses one of type "c".
  for (const [family, type] of Object.entries({ channels: 'c', groups: 'p', im: 'd' })) {
    calls.rest(`POST ${family}.close`, ({ workspace, user, body }) => {
      const { room, subscription } = joinedRoom(workspace, user, body.roomId);
      if (room.t !== type) throw new CallError('error-room-not-found', `This is not one of the ${family}`);
      if (!subscription.open) throw new CallError('error-room-closed', 'The room is already closed');
      // Closing turns the alert off as well, but leaves `ls` and the thread marks alone.
      Object.assign(subscription, { open: false, alert: false });
      news.subscription(subscription);
    });
  }
}
