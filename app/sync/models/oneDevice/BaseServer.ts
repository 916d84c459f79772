import { networkFailure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { disconnect } from '@/store/actions/connect';

import { sleep } from '../clock';

export const URL = 'http://model';
export const ME = { _id: 'me', username: 'me', name: 'Me' };
export const LI = { _id: 'li', username: 'li', name: 'Li' };
export const LATENCY = 10;
export const MINUTE = 60_000;
const USER_STREAM = 'stream-notify-user';
/** As long as the client lets further streams begin before it says that what came until then was missed. */
const BACK_AFTER = 500;

/** What becomes of a call. */
export type Mode = 'refuse' | 'lost' | 'late' | 'slow';
export const MODES: Mode[] = ['refuse', 'lost', 'late', 'slow'];

type Handler = (message: unknown) => void;

const toJson = <T>(value: T): T => JSON.parse(JSON.stringify(value ?? null));

/** Whether a time is after that of the last answer; all are where there was none. */
export const isAfter = (since?: string) => (time: Date) => !since || +time > Date.parse(since);

/** A server's side of the line to one device: what it tells, how it answers, and what goes wrong on the way. */
export class BaseServer {
  rules: { call: string; mode: Mode }[] = [];
  isUp = true;
  /** How much longer than its answers the user's stream takes to begin: on each connection, as where much is to be done. */
  hearing = 0;
  private isHeard = false;
  private connection = 0;
  private readonly handlers = new Map<string, Set<Handler>>();
  private readonly subscriptions = new Set<string>();

  constructor(
    /** How long a live event takes. */
    private lag: number,
    /** How far its clock is ahead of the device's. */
    protected skew: number,
    /** Runs what reaches the device as part of its life. */
    private live: (job: () => void) => void,
  ) {}

  now = () => new Date(Date.now() + this.skew);

  hear = (name: string, message: unknown) => this.handlers.get(name)?.forEach((handle) => handle(message));

  protected emit(stream: string, eventName: string, args: unknown[], delay = 0) {
    const { connection } = this;
    if (!this.isUp || !this.subscriptions.has(stream)) return;
    const fields = { eventName, args: structuredClone(args) };
    void sleep(this.lag + delay).then(
      () => connection === this.connection && this.live(() => this.hear(stream, { msg: 'changed', fields })),
    );
  }

  cut() {
    if (!this.isUp) return;
    this.isUp = false;
    this.connection++;
    this.subscriptions.delete(USER_STREAM);
    this.live(() => {
      store.dispatch(disconnect());
      this.hear('close', {});
    });
  }

  restore() {
    this.isUp = true;
    if (!this.isHeard) return;
    if (this.hearing) void this.renewLate();
    else this.subscriptions.add(USER_STREAM);
  }

  /** Answers whether the connection has lasted until then. */
  private async beginStream() {
    const { connection } = this;
    await sleep(LATENCY + this.hearing);
    if (connection !== this.connection) return false;
    this.subscriptions.add(USER_STREAM);
    return true;
  }

  private async renewLate() {
    const { connection } = this;
    if (!(await this.beginStream())) return;
    await sleep(BACK_AFTER);
    if (connection === this.connection) this.live(() => this.hear('back', {}));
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

  protected rest = async <T>(name: string, work: () => T) =>
    toJson(await this.answer(name, () => toJson(work())));

  private async ready() {
    while (!this.isUp) await sleep(50);
  }

  /** A method waits for the connection. */
  protected async method<T>(name: string, work: () => T): Promise<T> {
    await this.ready();
    return this.answer(name, () => structuredClone(work()));
  }

  /** What any client of it has. An app that starts anew begins without what the last one heard. */
  protected connectLine() {
    const { handlers, subscriptions } = this;
    handlers.clear();
    subscriptions.clear();
    this.connection++;
    this.isHeard = false;
    return {
      getLogin: () => ({ userId: ME._id, authToken: '' }),
      serverTime: () => +this.now(),
      onStreamData(name: string, handler: Handler) {
        const all = handlers.get(name) ?? new Set();
        handlers.set(name, all.add(handler));
        return { stop: () => all.delete(handler) };
      },
      subscribeRoom: async () => {
        await this.ready();
        await sleep(LATENCY);
        subscriptions.add('stream-room-messages').add('stream-notify-room');
        const end = { unsubscribe: async () => {} };
        return [end, end, end];
      },
      subscribeNotifyUser: async () => {
        do await this.ready();
        while (!(await this.beginStream()));
        this.isHeard = true;
        return [{ isAnswered: () => subscriptions.has(USER_STREAM) }];
      },
    };
  }
}
