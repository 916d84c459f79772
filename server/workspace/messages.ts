import { randomId } from './ids';
import type { Rooms } from './rooms';
import type { Author, Message, Room, Subscription, User } from './types';
import { author, type Users } from './users';

export type NewMessage = Pick<Message, 'msg'> &
  Partial<Omit<Message, 'rid' | 'u' | 'mentions' | 'channels' | 'tcount' | 'tlm' | 'replies'>>;

const USER_MENTION = /(?:^|\s)@([\w.-]+)/g;
const ROOM_MENTION = /(?:^|\s)#([^\s#,.!?，。！？]+)/g;

/** By a person; an encrypted message has a type like those of the system. */
export const isWritten = ({ t }: Message) => !t || t === 'e2e';

/** Messages, and what each new one does to its room, its thread and the members' unread counts. */
export class Messages {
  private byId = new Map<string, Message>();
  private byRoom = new Map<string, Message[]>();

  constructor(
    private users: Users,
    private rooms: Rooms,
  ) {}

  get(id: string): Message | undefined {
    return this.byId.get(id);
  }

  /** A room's messages, thread replies included, oldest first. */
  inRoom(rid: string): Message[] {
    return this.byRoom.get(rid) ?? [];
  }

  post(room: Room, sender: Author, given: NewMessage): Message {
    const ts = given.ts ?? new Date();
    const message: Message = {
      _id: randomId(),
      rid: room._id,
      ts,
      _updatedAt: ts,
      u: author(sender),
      mentions: given.t ? [] : this.mentionsIn(given.msg),
      channels: given.t ? [] : this.channelsIn(given.msg),
      ...given,
    };
    this.byId.set(message._id, message);
    const messages = this.byRoom.get(room._id);
    if (messages) messages.push(message);
    else this.byRoom.set(room._id, [message]);

    room.msgs += 1;
    const thread = message.tmid ? this.byId.get(message.tmid) : undefined;
    if (thread) this.countReply(thread, message);
    if (isWritten(message) && (!thread || message.tshow)) this.countMessage(room, message);
    if (room.prid) this.countInDiscussion(room, ts);
    return message;
  }

  /** Puts a user's new name on what they have written. */
  renameAuthor(user: User) {
    for (const message of this.byId.values()) {
      if (message.u._id === user._id) message.u = author(user);
    }
  }

  removeIn(rid: string) {
    for (const { _id } of this.inRoom(rid)) this.byId.delete(_id);
    this.byRoom.delete(rid);
  }

  /** The user has seen the room up to a moment: nothing in it is unread any more. */
  markRead(subscription: Subscription, at = new Date()) {
    Object.assign(subscription, {
      ls: at,
      _updatedAt: at,
      open: true,
      alert: false,
      unread: 0,
      userMentions: 0,
      groupMentions: 0,
      tunread: [],
      tunreadUser: [],
    });
  }

  private countMessage(room: Room, message: Message) {
    room.lm = message.ts;
    room.lastMessage = message;
    room._updatedAt = message.ts;
    const everyone = message.mentions.some(({ _id }) => _id === 'all' || _id === 'here');
    for (const subscription of this.rooms.subscriptionsIn(room._id)) {
      if (subscription.u._id === message.u._id) {
        subscription.lr = message.ts;
        subscription._updatedAt = message.ts;
        continue;
      }
      subscription.alert = true;
      subscription.open = true;
      subscription.unread += 1;
      if (everyone) subscription.groupMentions += 1;
      if (message.mentions.some(({ _id }) => _id === subscription.u._id)) subscription.userMentions += 1;
      subscription._updatedAt = message.ts;
    }
  }

  private countReply(thread: Message, reply: Message) {
    thread.tcount = (thread.tcount ?? 0) + 1;
    thread.tlm = reply.ts;
    thread._updatedAt = reply.ts;
    const mentioned = reply.mentions.map(({ _id }) => _id);
    const members = mentioned.filter((id) => this.rooms.membership(thread.rid, id));
    thread.replies = [...new Set([...(thread.replies ?? [thread.u._id]), reply.u._id, ...members])];
    for (const follower of thread.replies) {
      const subscription = this.rooms.membership(thread.rid, follower);
      if (!subscription || follower === reply.u._id) continue;
      subscription.alert = true;
      subscription.tunread = [...new Set([...subscription.tunread, thread._id])];
      if (mentioned.includes(follower)) {
        subscription.tunreadUser = [...new Set([...subscription.tunreadUser, thread._id])];
      }
      subscription._updatedAt = reply.ts;
    }
  }

  private countInDiscussion(discussion: Room, ts: Date) {
    const announcement = this.inRoom(discussion.prid ?? '').find(({ drid }) => drid === discussion._id);
    if (announcement) Object.assign(announcement, { dcount: discussion.msgs, dlm: ts, _updatedAt: ts });
  }

  private mentionsIn(text: string): Message['mentions'] {
    const names = new Set(Array.from(text.matchAll(USER_MENTION), ([, name = '']) => name));
    return [...names].flatMap((name) => {
      if (name === 'all' || name === 'here') return [{ _id: name, username: name }];
      const user = this.users.named(name);
      return user ? [author(user)] : [];
    });
  }

  private channelsIn(text: string): Message['channels'] {
    const names = new Set(Array.from(text.matchAll(ROOM_MENTION), ([, name = '']) => name));
    return [...names].flatMap((name) => {
      const room = this.rooms.named(name);
      return room && room.t !== 'd' ? [{ _id: room._id, name: room.name ?? name }] : [];
    });
  }
}
