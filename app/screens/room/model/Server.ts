import { networkFailure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { disconnect } from '@/store/actions/connect';

import { sleep, START } from '@/sync/models/clock';

export const URL = 'http://model';
export const RID = 'room';
export const ME = { _id: 'me', username: 'me', name: 'Me' };
const LI = { _id: 'li', username: 'li', name: 'Li' };
/** A true page holds 50. Entries that can't be stored fill a smaller one up: the app counts them too. */
const PAGE = 6;
export const LATENCY = 10;
export const MINUTE = 60_000;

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
export type Mode = 'refuse' | 'lost' | 'late' | 'slow';
type Handler = (message: unknown) => void;

const toJson = <T>(value: T): T => JSON.parse(JSON.stringify(value));

export class Server {
  all: Message[] = [];
  deletions: { _id: string; _deletedAt: Date }[] = [];
  rules: { call: string; mode: Mode }[] = [];
  isUp = true;
  connection = 0;
  count = 0;
  client?: ReturnType<Server['connect']>;
  sub = { unread: 0, alert: false, ls: new Date(START - MINUTE), _updatedAt: new Date(START), number: 0 };
  roomUpdatedAt = new Date(START);

  constructor(
    public isMember: boolean,
    /** How long a live event takes. */
    private lag: number,
    /** How far its clock is ahead of the device's. */
    private skew: number,
    /** Runs what reaches the device as part of its life. */
    private live: (job: () => void) => void,
  ) {}

  now = () => new Date(Date.now() + this.skew);

  /** Oldest first; what came in one moment in the order in which it came. */
  get messages() {
    return [...this.all].sort((a, b) => +a.ts - +b.ts);
  }

  find = (id: string) => this.all.find(({ _id }) => _id === id);

  post(given: Partial<Message>, isPast = false): Message {
    const ts = given.ts ?? this.now();
    const id = `m${++this.count}`;
    const message = { _id: id, rid: RID, ts, _updatedAt: ts, msg: id, u: LI, ...given };
    this.all.push(message);
    if (isPast) return message;
    const head = this.find(message.tmid ?? '');
    if (head) Object.assign(head, { tlm: ts, tcount: (head.tcount ?? 0) + 1 });
    if (message.u !== ME) {
      this.sub.unread++;
      this.sub.alert = true;
    }
    this.tell(message);
    if (head) this.tell(head);
    this.tellRoom();
    return message;
  }

  edit(message: Message) {
    message.msg += '+';
    this.tell(message);
    this.tellRoom();
  }

  remove(message: Message) {
    this.all = this.all.filter((each) => each !== message);
    this.deletions.push({ _id: message._id, _deletedAt: this.now() });
    this.emit('stream-notify-room', `${RID}/deleteMessage`, { _id: message._id });
    const head = this.find(message.tmid ?? '');
    if (head) {
      head.tcount = this.all.filter(({ tmid }) => tmid === head._id).length;
      this.tell(head);
    }
    this.tellRoom();
  }

  private tell(message: Message) {
    message._updatedAt = this.now();
    this.emit('stream-room-messages', RID, message);
  }

  tellRoom() {
    this.roomUpdatedAt = this.sub._updatedAt = this.now();
    if (!this.isMember) return;
    this.emit('stream-notify-user', 'me/subscriptions-changed', 'updated', this.subscription());
    this.emit('stream-notify-user', 'me/rooms-changed', 'updated', this.room());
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
    this.sub.number++;
    if (isMember) return this.tellRoom();
    this.emit('stream-notify-user', 'me/subscriptions-changed', 'removed', { _id: 'x', rid: RID });
  }

  private emit(stream: string, eventName: string, ...args: unknown[]) {
    const { client, connection } = this;
    if (!this.isUp || !client?.subscriptions.has(stream)) return;
    const fields = { eventName, args: structuredClone(args) };
    void sleep(this.lag).then(
      () =>
        connection === this.connection && this.live(() => client.hear(stream, { msg: 'changed', fields })),
    );
  }

  cut() {
    if (!this.isUp) return;
    this.isUp = false;
    this.connection++;
    this.live(() => {
      store.dispatch(disconnect());
      this.client?.hear('close', {});
    });
  }

  restore() {
    this.isUp = true;
  }

  private async answer<T>(name: string, work: () => T): Promise<T> {
    const index = this.rules.findIndex(({ call }) => call === name);
    const mode = index < 0 ? undefined : this.rules.splice(index, 1)[0]!.mode;
    const { connection } = this;
    const check = () => {
      if (!this.isUp || connection !== this.connection) throw networkFailure('cut off');
    };
    await sleep(LATENCY);
    if (mode === 'slow') await sleep(4000);
    check();
    if (mode === 'refuse') throw new Refusal({ status: 429, data: { success: false, error: 'refused' } });
    const reply = work();
    await sleep(LATENCY);
    if (mode === 'late') await sleep(4000);
    if (mode === 'lost') throw networkFailure('lost');
    check();
    return reply;
  }

  private page(found: Message[], count: number) {
    const part = found.slice(0, PAGE);
    return part.length < PAGE ? part : [...part, ...Array(Math.max(0, count - PAGE)).fill(null)];
  }

  /** What the app uses of its client. */
  connect() {
    const handlers = new Map<string, Set<Handler>>();
    const subscriptions = new Set<string>(['stream-notify-user']);
    const ready = async () => {
      while (!this.isUp) await sleep(50);
    };
    const sync = (since: string) => ({
      result: {
        updated: this.all.filter(({ _updatedAt }) => +_updatedAt > Date.parse(since)),
        deleted: this.deletions.filter(({ _deletedAt }) => +_deletedAt > Date.parse(since)),
      },
    });
    const isAfter = (since?: string) => (time: Date) => !since || +time > Date.parse(since);
    const gets: Record<string, (params: Record<string, string>) => unknown> = {
      'channels.history': ({ latest, count }) => {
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
        const around = (PAGE - 1) / 2;
        const first = Math.max(0, index - Math.ceil(around));
        const end = index + 1 + Math.floor(around);
        return { messages: all.slice(first, end), moreBefore: first > 0, moreAfter: end < all.length };
      },
      loadNextMessages: (_rid: string, after: Date, count: number) => ({
        messages: this.page(
          this.messages.filter(({ ts }) => +ts > +after),
          count,
        ),
      }),
      getThreadMessages: ({ tmid }: { tmid: string }) => this.messages.filter((each) => each.tmid === tmid),
    };
    const rest = async <T>(name: string, work: () => T) =>
      toJson(await this.answer(name, () => toJson(work())));
    const client = {
      subscriptions,
      hear: (name: string, message: unknown) => handlers.get(name)?.forEach((handle) => handle(message)),
      onStreamData(name: string, handler: Handler) {
        const all = handlers.get(name) ?? new Set();
        handlers.set(name, all.add(handler));
        return { stop: () => all.delete(handler) };
      },
      async subscribeRoom() {
        await ready();
        await sleep(LATENCY);
        subscriptions.add('stream-room-messages').add('stream-notify-room');
        const end = { unsubscribe: async () => {} };
        return [end, end, end];
      },
      subscribeNotifyUser: async () => ready().then(() => sleep(LATENCY)),
      get: (name: string, params: Record<string, string>) => rest(name, () => gets[name]!(params)),
      post: (name: string) =>
        rest(name, () => {
          Object.assign(this.sub, { unread: 0, alert: false, ls: this.now() });
          this.tellRoom();
          return { success: true };
        }),
      methodCallWrapper: async (name: string, ...params: never[]) => {
        await ready();
        return this.answer(name, () => structuredClone(methods[name]!(...params)));
      },
      sendMessage: ({ _id, msg, tmid, tshow }: Message) =>
        rest('chat.sendMessage', () => ({
          message: this.find(_id) ?? this.post({ _id, msg, tmid, tshow, u: ME }),
        })),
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
          Object.assign(this.sub, { ls: new Date(+first.ts - 1), alert: true });
          this.tellRoom();
          return {};
        }),
      getRoomInfo: () => rest('rooms.info', () => ({ room: this.room() })),
      getThreadsList: ({ count, offset }: { count: number; offset: number }) =>
        rest('chat.getThreadsList', () => ({
          threads: this.messages.filter(({ tcount }) => tcount).slice(offset, offset + count),
        })),
      getSyncThreadsList: ({ updatedSince }: { updatedSince: string }) =>
        rest('chat.syncThreadsList', () => ({
          threads: {
            update: this.all.filter(({ tcount, _updatedAt }) => tcount && isAfter(updatedSince)(_updatedAt)),
            remove: this.deletions.filter(({ _deletedAt }) => isAfter(updatedSince)(_deletedAt)),
          },
        })),
    };
    this.client = client;
    return client;
  }
}
