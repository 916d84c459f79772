/*
 * Keeps messages in memory by id and by room, and keeps the figures that depend on them in step. A
 * new message enters through post, which builds the record, has its text read, stores it and then
 * updates the room, the thread, the members' subscriptions and the announcement of a discussion.
 * These objects are changed in place, so whoever holds one sees the new figures. Removing a
 * message corrects the room and the thread but leaves the members' unread counts as they are.
 */
import { randomId } from './ids';
import type { Rooms } from './rooms';
import { TextReader } from './text-reader';
import type { Author, Message, Room, Subscription, User } from './types';
import { author, type Users } from './users';

/**
 * A caller may bring its own _id, ts or type, which win over the defaults in post. The fields left
 * out here follow from the room, the sender, the text or later replies.
 */
export type NewMessage = Pick<Message, 'msg'> &
  Partial<Omit<Message, 'rid' | 'u' | 'mentions' | 'channels' | 'tcount' | 'tlm' | 'replies'>>;

interface Deletion {
  _id: string;
  _deletedAt: Date;
}

/** By a person; an encrypted message has a type like those of the system. */
export const isWritten = ({ t }: Message) => !t || t === 'e2e';

/** Everybody in the room is told of it. Of the system's own messages that is the one about a call. */
export const isNews = (message: Message) => isWritten(message) || message.t === 'jitsi_call_started';

/** Messages, and what each new one does to its room, its thread and the members' unread counts. */
export class Messages {
  private byId = new Map<string, Message>();
  /**
   * The order is that of arrival: post appends, prepend adds in front, and neither sorts by ts.
   */
  private byRoom = new Map<string, Message[]>();
  private deletions = new Map<string, Deletion[]>();
  /** Ids of the users who starred a message, by its id; each of them sees their own star only. */
  private stars = new Map<string, Set<string>>();
  private reader: TextReader;

  constructor(
    users: Users,
    private rooms: Rooms,
    webPages: Map<string, Record<string, string>>,
  ) {
    // The maps above are set up before this line runs, so the reader gets an object that can
    // already look up messages.
    this.reader = new TextReader(users, rooms, this, webPages);
  }

  get(id: string): Message | undefined {
    return this.byId.get(id);
  }

  /** A room's messages, thread replies included, oldest first. */
  inRoom(rid: string): Message[] {
    return this.byRoom.get(rid) ?? [];
  }

  deletedIn(rid: string): Deletion[] {
    return this.deletions.get(rid) ?? [];
  }

  /** Messages as one user gets them. */
  seenBy(user: User, message: Message): Message & { starred?: { _id: string }[] } {
    const stars = this.stars.get(message._id);
    // The stored object itself is returned until somebody stars the message. From then on each
    // caller gets a shallow copy, which keeps one user's star out of the shared record.
    return stars ? { ...message, starred: stars.has(user._id) ? [{ _id: user._id }] : [] } : message;
  }

  setStar(message: Message, user: User, isStarred: boolean) {
    const stars = this.stars.get(message._id) ?? new Set();
    this.stars.set(message._id, stars);
    if (isStarred) stars.add(user._id);
    else stars.delete(user._id);
  }

  post(room: Room, sender: Author, given: NewMessage): Message {
    const ts = given.ts ?? new Date();
    const message: Message = {
      _id: randomId(),
      rid: room._id,
      ts,
      _updatedAt: ts,
      u: author(sender),
      mentions: [],
      channels: [],
      ...given,
    };
    // Has to come before the counting below, which looks at the mentions. A message with a type,
    // 'e2e' included, skips this and keeps its empty lists, so it raises no mention counts.
    if (!given.t) Object.assign(message, this.reader.read(message, sender));
    this.byId.set(message._id, message);
    const messages = this.byRoom.get(room._id);
    if (messages) messages.push(message);
    else this.byRoom.set(room._id, [message]);

    // Counts system messages and thread replies too, and comes before countInDiscussion, which
    // copies the total.
    room.msgs += 1;
    // If the thread's first message is gone, the reply counts like an ordinary message of the
    // room.
    const thread = message.tmid ? this.byId.get(message.tmid) : undefined;
    if (thread) this.countReply(thread, message);
    // A reply without tshow touches its thread only; with tshow it counts for the thread and for
    // the room.
    if (isNews(message) && (!thread || message.tshow)) this.countMessage(room, message);
    if (room.prid) this.countInDiscussion(room, ts);
    return message;
  }

  edit(message: Message, text: string, { _id, username }: User, at = new Date()) {
    message.msg = text;
    message.editedAt = at;
    message.editedBy = { _id, username };
    // Translations of the old text no longer fit. The empty object keeps the field, so the message
    // still counts as one that has translations.
    if (message.translations) message.translations = {};
    if (!message.t) Object.assign(message, this.reader.read(message, message.u));
  }

  remove(room: Room, message: Message) {
    const { _id, tmid } = message;
    this.byId.delete(_id);
    this.stars.delete(_id);
    // Compared by identity, so message must be the stored object: a copy from seenBy would stay in
    // the list.
    const remaining = this.inRoom(room._id).filter((other) => other !== message);
    this.byRoom.set(room._id, remaining);
    this.deletions.set(room._id, [...this.deletedIn(room._id), { _id, _deletedAt: new Date() }]);
    room.msgs -= 1;
    if (room.lastMessage === message) {
      // Goes back to the newest remaining message that shows in the room itself, or to undefined
      // if there is none.
      room.lastMessage = remaining.findLast((other) => isNews(other) && (!other.tmid || other.tshow));
    }
    const thread = this.byId.get(tmid ?? '');
    if (thread) {
      const replies = remaining.filter((other) => other.tmid === tmid);
      // With replies at 10:00 and 10:05, removing the later one gives tcount 1 and tlm 10:00.
      // Removing the other gives tcount 0, and tlm stays at 10:00 for want of a newer value.
      Object.assign(thread, { tcount: replies.length, tlm: replies.at(-1)?.ts ?? thread.tlm });
    }
  }

  /** Puts messages from long ago in front of all others, without counting them for anybody. */
  prepend(room: Room, older: Message[]) {
    // The older messages must themselves be in order, oldest first, as they are put in front
    // unsorted.
    for (const message of older) this.byId.set(message._id, message);
    this.byRoom.set(room._id, [...older, ...this.inRoom(room._id)]);
    room.msgs += older.length;
  }

  /** Puts a user's new name on what they have written. */
  renameAuthor(user: User) {
    for (const message of this.byId.values()) {
      if (message.u._id === user._id) message.u = author(user);
    }
  }

  removeIn(rid: string) {
    // The room's list is the way to its ids, so it is walked before it is deleted.
    for (const { _id } of this.inRoom(rid)) this.byId.delete(_id);
    this.byRoom.delete(rid);
    this.deletions.delete(rid);
  }

  /** The user has seen the room up to a moment, and its threads too: nothing in it is unread any more. */
  markRead(subscription: Subscription, at = new Date()) {
    // Overwrites ls, so whatever needs the former value, such as Readings.note, has to run first.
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
        // Senders have seen their own message: it sets lr but adds nothing unread.
        continue;
      }
      subscription.alert = true;
      subscription.open = true;
      subscription.unread += 1;
      // Both counts can rise at once: a message that mentions 'all' and the member adds one to
      // each, but only one to unread.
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
    // The first reply also makes the thread's author a follower. If A began the thread and B
    // replies mentioning C, a member, the list becomes A, B, C; somebody outside the room is
    // dropped. The Set keeps each follower once.
    thread.replies = [...new Set([...(thread.replies ?? [thread.u._id]), reply.u._id, ...members])];
    for (const follower of thread.replies) {
      const subscription = this.rooms.membership(thread.rid, follower);
      // Followers who have left the room stay in the list but have no subscription to update.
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
    // The announcement is the message in the parent room whose drid names this discussion. Without
    // one, nothing is updated.
    const announcement = this.inRoom(discussion.prid ?? '').find(({ drid }) => drid === discussion._id);
    if (announcement) Object.assign(announcement, { dcount: discussion.msgs, dlm: ts, _updatedAt: ts });
  }
}
