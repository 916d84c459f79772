import type { Sockets } from '../ddp/sockets';
import type { Streams } from '../ddp/streams';
import type { Message, Room, Status, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

type Change = 'inserted' | 'updated' | 'removed';

const STATUS_CODES: Record<Status, number> = { offline: 0, online: 1, away: 2, busy: 3 };

/**
 * Tells connected clients what has changed. Whoever changes a record calls this right after; it also dates
 * the change, by which clients that were away find it.
 */
export class News {
  constructor(
    private streams: Streams,
    private sockets: Sockets,
  ) {}

  subscription(subscription: Subscription, change: Change = 'updated') {
    subscription._updatedAt = new Date();
    this.toUser(subscription.u._id, 'subscriptions-changed', change, subscription);
  }

  /** Tells the room's members. */
  room({ rooms }: Workspace, room: Room, change: Change = 'updated') {
    room._updatedAt = new Date();
    for (const { u } of rooms.subscriptionsIn(room._id)) this.toUser(u._id, 'rooms-changed', change, room);
  }

  message(message: Message) {
    message._updatedAt = new Date();
    this.streams.emit('stream-room-messages', message.rid, message);
  }

  status(user: User) {
    const { _id, username, status, statusText } = user;
    this.toEveryone('user-status', [_id, username, STATUS_CODES[status], statusText]);
    this.ownRecord(user, { status, statusText });
  }

  /** Tells the user's own clients of changed fields of their account. */
  ownRecord(user: User, fields: Partial<User>) {
    user._updatedAt = new Date();
    this.sockets.send(user._id, { msg: 'changed', collection: 'users', id: user._id, fields });
    this.userData(user, fields);
  }

  /** Deeper changes go by their path, such as "settings.preferences.language". */
  userData({ _id }: User, diff: Record<string, unknown>) {
    this.toUser(_id, 'userData', { type: 'updated', id: _id, diff, unset: {} });
  }

  toUser(userId: string, event: string, ...args: unknown[]) {
    this.streams.emit('stream-notify-user', `${userId}/${event}`, ...args);
  }

  /** Everyone who is signed in. */
  toEveryone(event: string, ...args: unknown[]) {
    this.streams.emit('stream-notify-logged', event, ...args);
  }
}
