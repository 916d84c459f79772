import { live, sleep } from '../clock';
import type { Device } from './Device';
import { Refused, type Server, URL } from './Server';

/** How a call goes wrong: it is not carried out, its answer is lost, or one of both takes long. */
export const MISHAPS = ['refuse', 'lost', 'late', 'slow'] as const;
export type Mishap = (typeof MISHAPS)[number];

const LATENCY = 10;
const LONG = 4000;
/** Each way, where the device has hardly any reception. */
const SLOW = 1500;
const SLOW_FOR = 15_000;
/** What is told comes after the answer to the call that it is about. */
const NEWS_AFTER = 5;
const USER_STREAM = 'stream-notify-user';
/** As long as the client lets further streams begin before it says that what came until then was missed. */
const BACK_AFTER = 500;

const asJson = <T>(value: T): T => (value === undefined ? value : JSON.parse(JSON.stringify(value)));

type Handler = (message: unknown) => void;

/** A device's connection to the server, and what the app knows as its client. */
export class Line {
  isUp = true;
  /** How late the user's stream begins, on each connection. */
  hearing = 0;
  private isHeard = false;
  /** Whether no answer has taken long so far. */
  isPrompt = true;
  private slowUntil = 0;
  /** Counts the connections: what belongs to an earlier one is gone with it. */
  private connection = 0;
  private handlers = new Map<string, Set<Handler>>();
  private readonly underWay = new Set<(error: Error) => void>();

  constructor(
    private readonly device: Device,
    private readonly server: Server,
    private readonly mishaps: { call: string; mishap: Mishap }[],
  ) {}

  emit(stream: string, message: unknown = {}) {
    this.device.run(() => this.handlers.get(stream)?.forEach((handle) => handle(message)));
  }

  hear(stream: string, eventName: string, args: unknown[]) {
    const { connection, device } = this;
    if (!this.isUp || !device.isIn || (stream === USER_STREAM && !this.isHeard)) return;
    const fields = asJson({ eventName, args });
    void sleep(this.latency + NEWS_AFTER).then(() => {
      if (connection !== this.connection || !device.isIn) return;
      this.emit(stream, { msg: 'changed', fields });
    });
  }

  slowDown() {
    this.isPrompt = false;
    this.slowUntil = Date.now() + SLOW_FOR;
  }

  private get latency() {
    return Date.now() < this.slowUntil ? SLOW : LATENCY;
  }

  cut() {
    this.connection++;
    if (!this.isUp) return;
    this.isUp = false;
    this.isHeard = false;
    this.emit('close');
  }

  /** With the login on a new connection. */
  renew() {
    if (this.hearing) void this.renewLate();
    else this.isHeard = true;
    this.emit('login');
  }

  /** Answers whether the connection has lasted until then. */
  private async beginStream() {
    const { connection } = this;
    await sleep(this.latency + this.hearing);
    if (connection !== this.connection) return false;
    this.isHeard = true;
    return true;
  }

  private async renewLate() {
    const { connection } = this;
    if (!(await this.beginStream())) return;
    await sleep(BACK_AFTER);
    if (connection === this.connection) this.emit('back');
  }

  private async call(name: string, params: object | undefined, args: unknown[]): Promise<unknown> {
    const { connection, device, mishaps, server } = this;
    const { Refusal, networkFailure } = device.app;
    const index = mishaps.findIndex(({ call }) => call === name);
    const mishap = index < 0 ? undefined : mishaps.splice(index, 1)[0]!.mishap;
    if (mishap) this.isPrompt = false;
    const given = asJson({ params, args });
    device.noteCall(name, given);

    const travel = async (isLong: boolean) => {
      await sleep(isLong ? LONG : this.latency);
      if (!this.isUp || connection !== this.connection) throw networkFailure('cut off');
    };
    const refuse = (status: number, error: string) =>
      new Refusal({ status, data: { success: false, error } } as never);

    await travel(mishap === 'slow');
    if (!(device.isIn || device.isLeaving) || device.isSessionOver) throw refuse(401, 'logged out');
    if (mishap === 'refuse') throw refuse(500, 'refused');
    let answer;
    try {
      answer = asJson(server.answer(device, name, given.params as never, given.args));
    } catch (error) {
      throw error instanceof Refused ? refuse(error.status, error.error) : error;
    }
    await travel(mishap === 'late');
    if (mishap === 'lost') throw networkFailure('lost');
    return answer;
  }

  /** A call of an ended page has no end: nobody is there to hear it. */
  private async callFrom(name: string, params: object | undefined, args: unknown[] = []) {
    const { life } = this.device;
    const calledOff = new Promise<never>((_, reject) => this.underWay.add(reject));
    const end = await Promise.allSettled([Promise.race([this.call(name, params, args), calledOff])]);
    if (life.isOver) return new Promise<never>(() => {});
    if (end[0].status === 'rejected') throw end[0].reason;
    return end[0].value;
  }

  connect() {
    const { app } = this.device;
    const handlers = new Map<string, Set<Handler>>();
    this.handlers = handlers;
    this.isHeard = false;
    const rest = async (name: string, params?: object) => ({
      success: true,
      ...((await this.callFrom(name, params)) as object),
    });
    // Held back until there is a connection.
    const method = async (name: string, ...args: unknown[]) => {
      while (!this.isUp) await sleep(50);
      return this.callFrom(name, undefined, args);
    };
    const transport = {
      get: rest,
      post: rest,
      postText: rest,
      plainPost: rest,
      del: rest,
      methodCall: method,
    };
    const subscription = { unsubscribe: async () => {} };
    return {
      ...app.bindOperations({ server: URL, ...transport, methodCallWrapper: method } as never),
      ...transport,
      methodCallWrapper: method,
      serverTime: () => Date.now(),
      onStreamData(name: string, handler: Handler) {
        const all = handlers.get(name) ?? new Set();
        handlers.set(name, all.add(handler));
        return { stop: () => all.delete(handler) };
      },
      subscribeRoom: () => method('sub').then(() => [subscription, subscription, subscription]),
      subscribeNotifyUser: async () => {
        do while (!this.isUp) await sleep(50);
        while (!(await this.beginStream()));
        return [{ isAnswered: () => this.isHeard }];
      },
      getLogin: () => ({ userId: '', authToken: '' }),
      takeLogin() {},
      removePushToken: async () => {},
      logout: async () => {},
      stopAsking() {},
      disconnect() {},
      abortTexts() {},
      abort: () => {
        this.underWay.forEach((reject) => reject(new app.Cancelled()));
        this.underWay.clear();
      },
    };
  }

  /** The server ends the session: told at once, or with the next connection. */
  tellEnd(end: () => void) {
    if (this.isUp) void live(undefined, () => sleep(30)).then(end);
  }
}
