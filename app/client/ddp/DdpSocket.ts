import mitt from 'mitt';

import { askAgain } from '@/lib/askAgain';
import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { Failure, Unanswered } from '@/platform/failure';
import { network } from '@/platform/network';
import { Refusal } from '@/platform/refusal';
import { type Connection, LEFT, type Message, openConnection, REPLACED, type Timings } from './connection';

export type Subscription = {
  readonly id: string;
  readonly name: string;
  readonly params: unknown[];
  /** Why the server doesn't tell of it, where it has said no for good. */
  refusal?: unknown;
  /** Whether the server tells of it by now, or has said no for good: on each connection anew. */
  isAnswered(): boolean;
  unsubscribe(): Promise<void>;
};

export type LoginResult = { id: string; token: string };

type Waiting = { resolve(result: unknown): void; reject(error: unknown): void };
type Session = {
  token: string;
  limit: ReturnType<typeof setTimeout>;
  /** The server has taken the token. */
  isKnown?: boolean;
} & Waiting;
/** With what hears of the first answer that holds. */
type Wanted = { subscription: Subscription; settle(): void; answeredOn?: Connection };

type Options = {
  address: string;
  headers(): Record<string, string>;
  timings: Timings;
  /** A connection is there that no earlier login could be renewed on. */
  onConnected(): void;
};

class ConnectionLost extends Unanswered {
  constructor() {
    super('[ddp] the connection closed before the answer came');
  }
}

/** A server in reach answers a ping within this time. */
const USUAL_ANSWER = 1000;

/** How many times the usual limit a login may take: after a restart of the server all its users log in at once. */
const LOGIN_LIMITS = 3;

/** How long a login waits for the subscriptions: what one of them missed that comes later is caught up with then. */
const HEARD_WITHIN = 5000;

/** Subscriptions that were refused together are heard together, and one round of catching up does for all. */
const TELL_AFTER = 500;

const notOpen = () => new Failure('Network_failed', '[ddp] sending without open connection');

/** Without a limit it takes the time that it takes. */
function within<Result>(limit: number | undefined, work: Promise<Result>, failure: () => Error) {
  if (!limit) return work;
  let timer: ReturnType<typeof setTimeout>;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(failure()), limit);
  });
  return Promise.race([work, end]).finally(() => clearTimeout(timer));
}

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
  /** Notes that something has arrived during the present probe. */
  private noteSign?: () => void;
  /** A silence during the present probe that lasts longer tells of a gap. */
  private usualAnswer = 0;
  private lastAttempt = -Infinity;
  private nextAttempt?: ReturnType<typeof setTimeout>;
  /** The login of before has been renewed, so calls may go out. */
  private isReady = false;
  private unsent: Waiting[] = [];
  private waiting = new Map<string, Waiting>();
  private sent = 0;
  /** Logged in with on every connection until told otherwise. */
  private session?: Session;
  private subscriptions = new Map<string, Wanted>();
  /** How often a login was told of. */
  private logins = 0;
  private news?: ReturnType<typeof setTimeout>;

  constructor(private options: Options) {}

  get isOpen(): boolean {
    return Boolean(this.connection?.isOpen);
  }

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
    clearTimeout(this.news);
    this.forgetLogin(new Cancelled());
    this.connection?.close(LEFT);
    for (const { reject } of this.unsent.splice(0)) reject(new Cancelled());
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
   * For signs that the network is away, of which an open connection may know nothing. Only silence shows that it was: then
   * "back" tells that what failed meanwhile can be tried again. Where it lasts, the connection is lost. On a full line the
   * answer may be late, behind all else that arrives.
   */
  probe(usual = USUAL_ANSWER) {
    const { connection } = this;
    if (!connection?.isOpen) return;
    this.usualAnswer = this.endProbe ? Math.min(this.usualAnswer, usual) : usual;
    if (this.endProbe) return;
    const giveUp = () => connection.close(REPLACED);
    let limit = setTimeout(giveUp, this.options.timings.check);
    let lastSign = Date.now();
    let longestSilence = 0;
    this.noteSign = () => {
      const now = Date.now();
      longestSilence = Math.max(longestSilence, now - lastSign);
      lastSign = now;
      clearTimeout(limit);
      limit = setTimeout(giveUp, this.options.timings.check);
    };
    const heard = this.on('pong', () => {
      this.endProbe?.();
      if (longestSilence >= this.usualAnswer) this.events.emit('back');
    });
    this.endProbe = () => {
      this.endProbe = this.noteSign = undefined;
      heard.stop();
      clearTimeout(limit);
    };
    connection.send({ msg: 'ping' });
  }

  /**
   * For calls that somebody waits for: has a dead line found out long before its silence tells. A slow one has failed
   * nobody, and nothing is to be tried again on it.
   */
  watch<Answer>(call: Promise<Answer>): Promise<Answer> {
    const timer = setTimeout(() => this.probe(Infinity), this.options.timings.patience);
    return call.finally(() => clearTimeout(timer));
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
    const { limit, answer } = this.options.timings;
    await this.ready(limit);
    return this.watch(this.send({ msg: 'method', method, params }, answer));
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

  /** Answers once the server tells of it, or refuses that for good. */
  async subscribe(name: string, params: unknown[]): Promise<Subscription> {
    await this.ready();
    const id = this.nextId();
    return new Promise((resolve) => {
      const isAnswered = () => !!this.connection && wanted.answeredOn === this.connection;
      const subscription = { id, name, params, isAnswered, unsubscribe: () => this.unsubscribe(id) };
      const wanted: Wanted = { subscription, settle: () => resolve(subscription) };
      this.subscriptions.set(id, wanted);
      void this.requestSubscription(wanted);
    });
  }

  async unsubscribe(id: string): Promise<void> {
    const wanted = this.subscriptions.get(id);
    if (!wanted) return;
    this.subscriptions.delete(id);
    wanted.settle();
    // A connection that is lost takes the subscription with it.
    if (this.connection?.isOpen) await this.send({ msg: 'unsub', id }).catch(() => {});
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
    // Whoever has left the server needs no telling, least of all at the next one.
    for (const { reject } of lost) reject(this.isRunning ? new ConnectionLost() : new Cancelled());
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
      session.isKnown = true;
      const renewals = [...this.subscriptions.values()].map((each) => this.requestSubscription(each));
      await within(HEARD_WITHIN, Promise.all(renewals), notOpen).catch(() => {});
      if (!isCurrent()) return;
      clearTimeout(session.limit);
      clearTimeout(this.news);
      this.logins++;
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

  /**
   * Asks until the server tells of it or says no for good. What is lost with its connection is renewed on the next, and what
   * was refused before the login with that.
   */
  private async requestSubscription(wanted: Wanted): Promise<void> {
    const { connection, logins } = this;
    const { subscription, settle } = wanted;
    const { id, name, params } = subscription;
    const isWanted = () => connection === this.connection && this.subscriptions.get(id) === wanted;
    let asked = 0;
    const ask = () => {
      asked++;
      return this.send({ msg: 'sub', id, name, params }, this.options.timings.limit);
    };
    try {
      await askAgain(ask, isWanted);
      subscription.refusal = undefined;
      if (asked > 1 || logins !== this.logins) this.tellBack();
    } catch (refusal) {
      if (!isWanted() || !this.session?.isKnown) return;
      logError(refusal);
      subscription.refusal = refusal;
    }
    wanted.answeredOn = connection;
    settle();
  }

  /** What happened until now was heard by nobody. */
  private tellBack() {
    clearTimeout(this.news);
    this.news = setTimeout(() => this.isReady && this.events.emit('back'), TELL_AFTER);
  }

  /** Waits for a connection that takes calls. */
  private async ready(limit?: number): Promise<void> {
    if (!this.isRunning) throw notOpen();
    this.checkAndReopen();
    if (this.isReady) return;
    const isOpen = new Promise((resolve, reject) => this.unsent.push({ resolve, reject }));
    await within(limit, isOpen, notOpen);
  }

  private nextId = () => `ddp-${this.sent}`;

  private send(message: Message, limit?: number): Promise<unknown> {
    const { connection } = this;
    if (!connection) return Promise.reject(new ConnectionLost());
    const { id = this.nextId() } = message;
    const answer = new Promise((resolve, reject) => {
      // A subscription renewed while it still waits for its first answer has both answered at once.
      const earlier = this.waiting.get(id);
      this.waiting.set(id, {
        resolve: (result) => [earlier, { resolve }].forEach((each) => each?.resolve(result)),
        reject: (error) => [earlier, { reject }].forEach((each) => each?.reject(error)),
      });
      log(`sending ${describe({ ...message, id })}`);
      connection.send({ ...message, id });
    });
    return within(limit, answer, () => new Unanswered(`[ddp] no answer within ${limit} ms`));
  }

  private receive(message: Message) {
    const { msg, id, subs, collection = msg } = message;
    this.noteSign?.();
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
