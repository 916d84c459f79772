import mitt from 'mitt';

import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { Failure } from '@/platform/failure';
import { network } from '@/platform/network';
import { Refusal } from '@/platform/refusal';
import { type Connection, LEFT, type Message, openConnection, REPLACED, type Timings } from './connection';

export type Subscription = {
  readonly id: string;
  readonly name: string;
  readonly params: unknown[];
  unsubscribe(): Promise<void>;
};

export type LoginResult = { id: string; token: string };

type Waiting = { resolve(result: unknown): void; reject(error: unknown): void };
type Session = { token: string; limit: ReturnType<typeof setTimeout> } & Waiting;

type Options = {
  address: string;
  headers(): Record<string, string>;
  timings: Timings;
  /** A connection is there that no earlier login could be renewed on. */
  onConnected(): void;
};

class ConnectionLost extends Failure {
  constructor() {
    super('Network_failed', '[ddp] the connection closed before the answer came');
  }
}

/** A server in reach answers a ping within this time. */
const USUAL_ANSWER = 1000;

/** How many times the usual limit a login may take: after a restart of the server all its users log in at once. */
const LOGIN_LIMITS = 3;

const notOpen = () => new Failure('Network_failed', '[ddp] sending without open connection');

/** Names and ids only: parameters and results are the user's. */
const log = (text: string) => console.debug(`[ddp] ${text}`);

const describe = ({ msg, method, name, id }: Message) =>
  [msg, method ?? name, id].filter((part) => part !== undefined).join(' ');

/**
 * The live channel to a server. From `start` to `stop` it keeps one connection, with the login and the
 * subscriptions renewed on each new one. Calls wait a while for one that is ready for them.
 */
export class DdpSocket {
  private events = mitt<Record<string, unknown>>();
  private isRunning = false;
  private connection?: Connection;
  private network?: { remove(): void };
  private endProbe?: () => void;
  private lastAttempt = -Infinity;
  private nextAttempt?: ReturnType<typeof setTimeout>;
  /** The login of before has been renewed, so calls may go out. */
  private isReady = false;
  private unsent: Waiting[] = [];
  private waiting = new Map<string, Waiting>();
  private sent = 0;
  /** Logged in with on every connection until told otherwise. */
  private session?: Session;
  private subscriptions = new Map<string, Subscription>();

  constructor(private options: Options) {}

  start() {
    if (this.isRunning) return;
    this.isRunning = true;
    this.network = network.onReturn(() => this.handleReturn());
    this.connect();
  }

  stop() {
    if (!this.isRunning) return;
    for (const id of this.subscriptions.keys()) void this.unsubscribe(id);
    this.isRunning = false;
    this.network?.remove();
    clearTimeout(this.nextAttempt);
    this.forgetLogin(notOpen());
    this.connection?.close(LEFT);
    for (const { reject } of this.unsent.splice(0)) reject(notOpen());
  }

  /** For moments when a timer may have slept: replaces a silent connection and doesn't wait out a pause. */
  checkAndReopen() {
    if (!this.isRunning) return;
    if (this.connection) {
      if (this.connection.isOpen && !this.connection.isAlive()) this.connection.close(REPLACED);
    } else if (!this.pauseLeft()) {
      this.connect();
    }
  }

  /**
   * For signs that the network is away, of which an open connection may know nothing. Only an answer that keeps waiting
   * shows that it was: then "back" tells that what failed meanwhile can be tried again. Without one the connection is lost.
   */
  probe(usual = USUAL_ANSWER) {
    const { connection } = this;
    if (!connection?.isOpen || this.endProbe) return;
    const start = Date.now();
    const heard = this.on('pong', () => {
      this.endProbe?.();
      if (Date.now() - start >= usual) this.events.emit('back');
    });
    const limit = setTimeout(() => connection.close(REPLACED), this.options.timings.check);
    this.endProbe = () => {
      this.endProbe = undefined;
      heard.stop();
      clearTimeout(limit);
    };
    connection.send({ msg: 'ping' });
  }

  /** The system says that there is a network again. */
  private handleReturn() {
    this.endProbe?.();
    if (this.connection?.isOpen) return this.probe(0);
    // What was begun without a network would only end at its limit.
    this.connection?.close(REPLACED);
    this.connect();
  }

  /** Hears what arrives under the name of a collection, and "connecting", "connected", "login", "back" and "close". */
  on(name: string, handler: (message: unknown) => void): { stop(): void } {
    // Wrapped, so that the same handler added twice is stopped one by one, and a failing one harms no other.
    const guarded = (message: unknown) => {
      try {
        handler(message);
      } catch (error) {
        logError(error);
      }
    };
    this.events.on(name, guarded);
    return { stop: () => this.events.off(name, guarded) };
  }

  async call(method: string, params: unknown[]): Promise<unknown> {
    // Somebody may wait for the answer, with the screen covered.
    await this.ready(this.options.timings.limit);
    return this.send({ msg: 'method', method, params });
  }

  /** Logs in with a token, now or on the next connection, and on every later one. */
  login(token: string): Promise<LoginResult> {
    if (!this.isRunning) return Promise.reject(notOpen());
    // Somebody waits, and the server has just been reached: no pause is due.
    if (this.connection) this.checkAndReopen();
    else this.connect();
    this.forgetLogin(new Cancelled());
    return new Promise((resolve, reject) => {
      const giveUp = () => this.forgetLogin(new Failure('Network_failed', 'Socket connection timeout'));
      const limit = setTimeout(giveUp, this.options.timings.limit);
      this.session = { token, limit, resolve: (result) => resolve(result as LoginResult), reject };
      if (this.connection?.isOpen) void this.authenticate(this.session);
    });
  }

  forgetLogin(reason: Error) {
    clearTimeout(this.session?.limit);
    this.session?.reject(reason);
    this.session = undefined;
  }

  /** Answers nothing when the server refuses. */
  async subscribe(name: string, params: unknown[]): Promise<Subscription | undefined> {
    await this.ready();
    const id = this.nextId();
    const subscription = { id, name, params, unsubscribe: () => this.unsubscribe(id) };
    this.subscriptions.set(id, subscription);
    return (await this.requestSubscription(subscription)) ? subscription : undefined;
  }

  async unsubscribe(id: string): Promise<void> {
    if (!this.subscriptions.delete(id) || !this.connection?.isOpen) return;
    // A connection that is lost takes the subscription with it.
    await this.send({ msg: 'unsub', id }).catch(() => {});
  }

  /** Until the next attempt is due. The clock may have been set back since the last one: nobody waits for that. */
  private pauseLeft() {
    const { retry } = this.options.timings;
    const passed = Date.now() - this.lastAttempt;
    return passed < 0 ? 0 : Math.max(0, retry - passed);
  }

  private connect() {
    const { address, headers, timings } = this.options;
    clearTimeout(this.nextAttempt);
    this.lastAttempt = Date.now();
    this.events.emit('connecting');
    try {
      this.connection = openConnection({
        address,
        headers: headers(),
        timings,
        onSend: () => this.sent++,
        onMessage: (message) => this.receive(message),
        onOpen: () => void this.handleOpen(),
        onEnd: (code) => this.handleEnd(code),
      });
    } catch (error) {
      // The system refuses the address itself.
      logError(error);
      this.handleEnd();
    }
  }

  private async handleOpen() {
    const { connection } = this;
    if (this.session) await this.authenticate(this.session);
    if (connection !== this.connection) return;
    this.isReady = true;
    for (const { resolve } of this.unsent.splice(0)) resolve(undefined);
    if (!this.session) this.options.onConnected();
  }

  private handleEnd(code?: number) {
    const pause = this.isReady ? this.pauseLeft() : this.options.timings.retry;
    const lost = [...this.waiting.values()];
    this.endProbe?.();
    this.connection = undefined;
    this.isReady = false;
    this.waiting.clear();
    for (const { reject } of lost) reject(new ConnectionLost());
    log(`close ${code}`);
    if (this.isRunning) this.nextAttempt = setTimeout(() => this.connect(), pause);
    this.events.emit('close', { code });
  }

  private async authenticate(session: Session) {
    const { connection } = this;
    // Lost or replaced on the way, it is the next connection's or the next login's matter.
    const isCurrent = () => connection === this.connection && session === this.session;
    // A server in trouble may forget a call and still answer each ping.
    const giveUp = () => connection === this.connection && connection?.close(REPLACED);
    const limit = setTimeout(giveUp, LOGIN_LIMITS * this.options.timings.limit);
    try {
      const result = await this.send({ msg: 'method', method: 'login', params: [{ resume: session.token }] });
      if (!isCurrent()) return;
      await Promise.all([...this.subscriptions.values()].map((each) => this.requestSubscription(each)));
      if (!isCurrent()) return;
      clearTimeout(session.limit);
      this.events.emit('login', result);
      session.resolve(result);
    } catch (refusal) {
      if (!isCurrent()) return;
      this.session = undefined;
      clearTimeout(session.limit);
      session.reject(refusal);
    } finally {
      clearTimeout(limit);
    }
  }

  /** False when the server refuses. One lost with its connection is renewed on the next. */
  private async requestSubscription({ id, name, params }: Subscription): Promise<boolean> {
    try {
      await this.send({ msg: 'sub', id, name, params });
      return true;
    } catch (error) {
      return error instanceof ConnectionLost;
    }
  }

  /** Waits for a connection that takes calls. */
  private async ready(limit?: number): Promise<void> {
    if (!this.isRunning) throw notOpen();
    this.checkAndReopen();
    if (this.isReady) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const isOpen = new Promise((resolve, reject) => {
      this.unsent.push({ resolve, reject });
      if (limit) timer = setTimeout(() => reject(notOpen()), limit);
    });
    await isOpen.finally(() => clearTimeout(timer));
  }

  private nextId = () => `ddp-${this.sent}`;

  private send(message: Message): Promise<unknown> {
    const { connection } = this;
    if (!connection) return Promise.reject(new ConnectionLost());
    const { id = this.nextId() } = message;
    return new Promise((resolve, reject) => {
      // A subscription renewed while it still waits for its first answer has both answered at once.
      const earlier = this.waiting.get(id);
      this.waiting.set(id, {
        resolve: (result) => [earlier, { resolve }].forEach((each) => each?.resolve(result)),
        reject: (error) => [earlier, { reject }].forEach((each) => each?.reject(error)),
      });
      log(`sending ${describe({ ...message, id })}`);
      connection.send({ ...message, id });
    });
  }

  private receive(message: Message) {
    const { msg, id, subs, collection = msg } = message;
    if (msg === 'result' || msg === 'nosub') this.answer(id, message);
    if (msg === 'ready' && Array.isArray(subs)) subs.forEach((each) => this.answer(each, message));
    this.events.emit(collection, message);
  }

  private answer(id: unknown, { error, result }: Message) {
    const waiting = this.waiting.get(String(id));
    if (!waiting) return;
    this.waiting.delete(String(id));
    if (error) {
      log(`refused ${id}`);
      waiting.reject(new Refusal(error));
    } else {
      waiting.resolve(result);
    }
  }
}
