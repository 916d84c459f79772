/*
 * Plays the server for one room: it keeps the messages, deletions and one user's subscription in
 * memory, and answers the calls the app makes. Every change goes the same way: the state is
 * altered, the dates are renewed and the events are emitted, so that a client can learn of it live
 * or later by asking for what changed since a date. Thread heads carry a count and a last date,
 * which are kept in step with their replies. The connection itself comes from the base class.
 */
import { id as readId } from '@/lib/shapes';
import { Refusal } from '@/platform/refusal';

import { START } from '@/sync/models/clock';
import { BaseServer, isAfter, LI, ME, MINUTE } from '@/sync/models/oneDevice/BaseServer';

export const RID = 'room';
/** A true page holds 50. Entries that can't be stored fill a smaller one up: the app counts them too. */
const PAGE = 6;

export type Message = {
  _id: string;
  rid: string;
  ts: Date;
  _updatedAt: Date;
  msg: string;
  u: typeof ME;
  tmid?: string;
  tshow?: boolean;
  tlm?: Date;
  tcount?: number;
};

export class Server extends BaseServer {
  all: Message[] = [];
  deletions: { _id: string; _deletedAt: Date }[] = [];
  count = 0;
  /**
   * number goes up with each joining and leaving. It becomes part of the subscription's _id and
   * isn't sent as a field.
   */
  sub = { unread: 0, alert: false, ls: new Date(START - MINUTE), _updatedAt: new Date(START), number: 0 };
  roomUpdatedAt = new Date(START);

  constructor(
    public isMember: boolean,
    ...line: ConstructorParameters<typeof BaseServer>
  ) {
    super(...line);
  }

  /** Oldest first; what came in one moment in the order in which it came. */
  get messages() {
    // Sorted as a copy, since sort works in place and all must keep the order of arrival. The sort
    // is stable, which leaves equal dates in that order.
    return [...this.all].sort((a, b) => +a.ts - +b.ts);
  }

  /** Those that the app takes. */
  get bearable() {
    return this.messages.filter(({ _id }) => readId(_id));
  }

  find = (id: string) => this.all.find(({ _id }) => _id === id);

  post(given: Partial<Message>, isPast = false): Message {
    const ts = given.ts ?? this.now();
    const id = `m${++this.count}`;
    // What is given goes last and wins over the defaults, the _id too. The count rises all the
    // same: a fourth message with an _id of its own is followed by m5.
    const message = { _id: id, rid: RID, ts, _updatedAt: ts, msg: id, u: LI, ...given };
    this.all.push(message);
    // A past message is only stored: no unread count, no thread count, no event.
    if (isPast) return message;
    const head = this.find(message.tmid ?? '');
    if (head) Object.assign(head, { tlm: ts, tcount: (head.tcount ?? 0) + 1 });
    // Compared by identity, so an equal copy of ME would count as somebody else.
    if (message.u !== ME) {
      this.sub.unread++;
      this.sub.alert = true;
    }
    this.tell(message);
    if (head) this.tell(head);
    this.tellRoom();
    return message;
  }

  /** Dated by a clock that is ahead for a moment. */
  postAhead(time: number) {
    this.skew += time;
    // Posting is synchronous, so nothing else gets dated while the skew is raised.
    this.post({});
    this.skew -= time;
  }

  edit(message: Message) {
    message.msg += '+';
    this.tell(message);
    this.tellRoom();
  }

  remove(message: Message) {
    // Taken out before the thread is counted, so that of two replies one is left, and after the
    // second the count is 0 and both thread fields go. The deletion is noted for clients that
    // missed the event and ask later.
    this.all = this.all.filter((each) => each !== message);
    this.deletions.push({ _id: message._id, _deletedAt: this.now() });
    this.emit('stream-notify-room', `${RID}/deleteMessage`, [{ _id: message._id }]);
    const head = this.find(message.tmid ?? '');
    if (head) {
      head.tcount = this.all.filter(({ tmid }) => tmid === head._id).length;
      // Nothing is said of a thread that has none.
      if (!head.tcount) {
        delete head.tcount;
        delete head.tlm;
      }
      this.tell(head);
    }
    this.tellRoom();
  }

  private tell(message: Message) {
    // Renewed with each change, as the sync answers pick messages by this date. Without it a
    // client that was offline would miss edits and new thread counts.
    message._updatedAt = this.now();
    this.emit('stream-room-messages', RID, [message]);
  }

  tellRoom() {
    // The dates move on for a user who is no member too, but the events go out to members only.
    this.roomUpdatedAt = this.sub._updatedAt = this.now();
    if (!this.isMember) return;
    this.emit('stream-notify-user', 'me/subscriptions-changed', ['updated', this.subscription()]);
    this.emit('stream-notify-user', 'me/rooms-changed', ['updated', this.room()]);
  }

  subscription() {
    const { number, ...fields } = this.sub;
    return {
      _id: `sub${number}`,
      rid: RID,
      t: 'c',
      name: RID,
      fname: RID,
      open: true,
      u: ME,
      ts: new Date(START),
      ...fields,
    };
  }

  room() {
    // A reply in a thread counts only if it is also shown in the room. With no such message both
    // lm and lastMessage are undefined.
    const lastMessage = this.messages.findLast(({ tmid, tshow }) => !tmid || tshow);
    return {
      _id: RID,
      t: 'c',
      name: RID,
      fname: RID,
      lm: lastMessage?.ts,
      lastMessage,
      _updatedAt: this.roomUpdatedAt,
    };
  }

  setMember(isMember: boolean) {
    if (this.isMember === isMember) return;
    this.isMember = isMember;
    // A member begins with sub0. After leaving, number is 1 and sub0 is reported as removed; after
    // joining again the subscription is sub2. A new membership thus never has the _id of an old
    // one.
    this.sub.number++;
    if (isMember) return this.tellRoom();
    this.emit('stream-notify-user', 'me/subscriptions-changed', ['removed', { _id: 'x', rid: RID }]);
  }

  private page(found: Message[], count: number) {
    const part = found.slice(0, PAGE);
    // A full page is filled up with null to the count asked for: 6 messages and 44 nulls for 50. A
    // shorter one is returned as it is. Math.max keeps a count below 6 from giving Array a
    // negative length, which would throw.
    return part.length < PAGE ? part : [...part, ...Array(Math.max(0, count - PAGE)).fill(null)];
  }

  /** What the app uses of its client. */
  connect() {
    // Strictly later than the date: what changed in that very millisecond is left out.
    const sync = (since: string) => ({
      result: {
        updated: this.messages.filter(({ _updatedAt }) => +_updatedAt > Date.parse(since)),
        deleted: this.deletions.filter(({ _deletedAt }) => +_deletedAt > Date.parse(since)),
      },
    });
    const gets: Record<string, (params: Record<string, string>) => unknown> = {
      'channels.history': ({ latest, count }) => {
        // Without latest there is no upper bound, and the page begins with the newest message.
        const end = latest ? Date.parse(latest) : Infinity;
        return { messages: this.page(this.messages.filter(({ ts }) => +ts < end).reverse(), Number(count)) };
      },
      'chat.syncMessages': ({ lastUpdate }) => sync(lastUpdate!),
      'subscriptions.get': ({ updatedSince } = {}) => ({
        update: this.isMember && isAfter(updatedSince)(this.sub._updatedAt) ? [this.subscription()] : [],
        remove: this.isMember ? [] : [{ _id: `sub${this.sub.number - 1}` }],
      }),
      'rooms.get': ({ updatedSince } = {}) => ({
        update: this.isMember && isAfter(updatedSince)(this.roomUpdatedAt) ? [this.room()] : [],
        remove: [],
      }),
    };
    const methods: Record<string, (...params: never[]) => unknown> = {
      loadSurroundingMessages: ({ _id }: { _id: string }) => {
        const all = this.messages;
        const index = all.findIndex((each) => each._id === _id);
        if (index < 0) throw new Refusal({ error: 'error-invalid-message' });
        // With a page of 6 this is 2.5, rounded up to 3 before the message and down to 2 after it.
        // For index 10 of 20 the slice runs from 7 up to 13, with more on both sides; for index 1
        // of 4 it holds all four, with no more on either.
        const around = (PAGE - 1) / 2;
        const first = Math.max(0, index - Math.ceil(around));
        const end = index + 1 + Math.floor(around);
        return { messages: all.slice(first, end), moreBefore: first > 0, moreAfter: end < all.length };
      },
      // Oldest first, from the first message later than the date, so that the page joins on to
      // what the client has.
      loadNextMessages: (_rid: string, after: Date, count: number) => ({
        messages: this.page(
          this.messages.filter(({ ts }) => +ts > +after),
          count,
        ),
      }),
      getThreadMessages: ({ tmid }: { tmid: string }) => this.messages.filter((each) => each.tmid === tmid),
    };
    const { rest } = this;
    return {
      ...this.connectLine(),
      get: (name: string, params: Record<string, string>) => rest(name, () => gets[name]!(params)),
      post: (name: string) =>
        rest(name, () => {
          // Whatever the name of the call, a post marks the room as read.
          Object.assign(this.sub, { unread: 0, alert: false, ls: this.now() });
          this.tellRoom();
          return { success: true };
        }),
      methodCallWrapper: (name: string, ...params: never[]) =>
        this.method(name, () => methods[name]!(...params)),
      // A message sent again under the same _id is answered with the stored one, so a retry makes
      // no second copy.
      sendMessage: ({ _id, msg, tmid, tshow }: Message) =>
        rest('chat.sendMessage', () => ({
          message: this.find(_id) ?? this.post({ _id, msg, tmid, tshow, u: ME }),
        })),
      // The encryption runs before the request, and if it fails the server hears nothing. Its
      // result isn't used: an edit just adds a plus sign to the text.
      editMessage: ({ id }: { id: string }, encrypt: (each: unknown) => Promise<unknown>) =>
        encrypt({ id, rid: RID, msg: '' }).then(() =>
          rest('chat.update', () => {
            const message = this.find(id);
            if (!message) throw new Refusal({ status: 400, data: { error: 'error-message-not-found' } });
            this.edit(message);
            return { message };
          }),
        ),
      getSingleMessage: (id: string) =>
        rest('chat.getMessage', () => {
          const message = this.find(id);
          if (!message) throw new Refusal({ status: 400, data: { error: 'error-message-not-found' } });
          return { message };
        }),
      markAsUnread: ({ messageId }: { messageId: string }) =>
        rest('subscriptions.unread', () => {
          const first = this.find(messageId);
          if (!first) throw new Refusal({ status: 400, data: { error: 'error-no-message-for-unread' } });
          // The last reading is set back to the date of the first message that is to be unread;
          // the unread number stays as it was.
          Object.assign(this.sub, { ls: first.ts, alert: true });
          this.tellRoom();
          return {};
        }),
      getRoomInfo: () => rest('rooms.info', () => ({ room: this.room() })),
      getThreadsList: ({ count, offset }: { count: number; offset: number }) =>
        rest('chat.getThreadsList', () => ({
          threads: this.messages.filter(({ tcount }) => tcount).slice(offset, offset + count),
        })),
      // Deletions of all messages are listed here, not only those of thread heads.
      getSyncThreadsList: ({ updatedSince }: { updatedSince: string }) =>
        rest('chat.syncThreadsList', () => ({
          threads: {
            update: this.all.filter(({ tcount, _updatedAt }) => tcount && isAfter(updatedSince)(_updatedAt)),
            remove: this.deletions.filter(({ _deletedAt }) => isAfter(updatedSince)(_deletedAt)),
          },
        })),
    };
  }
}
