/*
 * Serves one client over a WebSocket, from its first frame to the closing of the socket. Incoming
 * text is parsed and checked, then answered at once or passed on as a method call or a
 * subscription. Both of these first go through the traffic control, which can put an answer of its
 * own in place of the real one. Replies leave by one method that drops them when the socket is not
 * open or traffic is silent. The signed-in user and the table of running subscriptions are shared
 * state, and signing out, also by a closing socket, clears both.
 */
import type { IncomingMessage } from 'node:http';
import { WebSocket } from 'ws';
import { CallError } from '../calls/errors';
import type { Calls, MethodCall } from '../calls/registry';
import type { Substitute, Traffic } from '../control/traffic';
import { randomId } from '../workspace/ids';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { parse, stringify } from './ejson';

/**
 * In milliseconds. A client that falls quiet is cut at the second beat after its last message, so
 * 25 to 50 seconds later.
 */
const HEARTBEAT = 25_000;

export interface SessionContext {
  calls: Calls;
  traffic: Traffic;
  workspace: Workspace;
  /** The user behind the session has signed in, or is gone from it. */
  onUserChange: (user: User) => void;
}

interface ClientMessage {
  msg?: unknown;
  id?: unknown;
  name?: unknown;
  method?: unknown;
  params?: unknown;
}

/** One client's socket: its login, its subscriptions, and the messages that go to and fro. */
export class Session {
  readonly id = randomId();
  user?: User;
  token?: string;
  /** The client has said that it is in the background. */
  isAway = false;
  private connected = false;
  /**
   * Starts as true, or the first beat would cut a client that has not spoken yet.
   */
  private heardSinceBeat = true;
  /**
   * The functions that stop each subscription, by the id that the client chose for it.
   */
  private subscriptions = new Map<string, () => void>();
  private heartbeat: NodeJS.Timeout;

  constructor(
    private socket: WebSocket,
    private request: IncomingMessage,
    private context: SessionContext,
  ) {
    socket.on('message', (data) => this.receive(data.toString()));
    // Every way of ending the socket leads here, so the timer and the subscriptions are cleaned up
    // in this one place.
    socket.on('close', () => {
      clearInterval(this.heartbeat);
      this.signOut();
    });
    socket.on('error', () => socket.terminate());
    this.heartbeat = setInterval(() => this.beat(), HEARTBEAT);
    this.send({ server_id: '0' });
  }

  send(message: Record<string, unknown>) {
    // Messages are dropped, not queued, so callers need not check the socket first.
    if (this.context.traffic.state === 'silent' || this.socket.readyState !== WebSocket.OPEN) return;
    this.socket.send(stringify(message));
  }

  signIn(user: User, token: string) {
    // Compared as objects: a repeated login of the same user record keeps its subscriptions.
    if (this.user && this.user !== user) this.signOut();
    this.user = user;
    this.token = token;
    this.isAway = false;
    // First, so that the record below tells the status that the user now has.
    this.context.onUserChange(user);
    const { username, name, emails, status, statusText } = user;
    this.send({
      msg: 'added',
      collection: 'users',
      id: user._id,
      fields: { username: username || undefined, name, emails, status, statusText },
    });
  }

  /** Ends the subscriptions too: what a user may hear, the next one on this socket may not. */
  signOut() {
    for (const stop of this.subscriptions.values()) stop();
    this.subscriptions.clear();
    const user = this.user;
    // Cleared before the callback below, so that a search for the user's sessions no longer finds
    // this one.
    this.user = undefined;
    this.token = undefined;
    if (!user) return;
    this.send({ msg: 'removed', collection: 'users', id: user._id });
    this.context.onUserChange(user);
  }

  close() {
    this.socket.terminate();
  }

  private beat() {
    // Quiet clients are cut in the normal state alone, since otherwise the traffic control may be
    // what keeps them quiet.
    if (!this.heardSinceBeat && this.context.traffic.state === 'normal') return this.close();
    this.heardSinceBeat = false;
    if (this.connected) this.send({ msg: 'ping' });
  }

  private receive(text: string) {
    // Noted before the check for silence, so that what a client sends still counts as a sign of
    // life while it gets no answers.
    this.heardSinceBeat = true;
    if (this.context.traffic.state === 'silent') return;
    let message: ClientMessage;
    try {
      message = parse(text) as ClientMessage;
      // Text such as 5 or null parses well but has no fields to read. An array passes here and
      // fails further down, having no msg.
      if (typeof message !== 'object' || message === null) throw new Error('not a record');
    } catch {
      return this.send({ msg: 'error', reason: 'Bad request' });
    }
    const id = typeof message.id === 'string' ? message.id : undefined;
    const params = Array.isArray(message.params) ? message.params : [];

    if (message.msg === 'connect') {
      this.connected = true;
      return this.send({ msg: 'connected', session: this.id });
    }
    if (!this.connected) {
      return this.send({ msg: 'error', reason: 'Must connect first', offendingMessage: message });
    }
    if (message.msg === 'ping') return this.send({ msg: 'pong', ...(id && { id }) });
    if (message.msg === 'pong') return;
    if (message.msg === 'method' && id && typeof message.method === 'string') {
      // Not awaited, so calls overlap and a quick one may answer before an earlier slow one. The
      // id tells the client which is which.
      void this.callMethod(id, message.method, params);
    } else if (message.msg === 'sub' && id && typeof message.name === 'string') {
      void this.subscribe(id, message.name, params);
    } else if (message.msg === 'unsub' && id) {
      this.unsubscribe(id);
    } else {
      this.send({ msg: 'error', reason: 'Bad request', offendingMessage: message });
    }
  }

  private async callMethod(id: string, name: string, params: unknown[]) {
    try {
      const substitute = await this.announce(`method ${name}`, params);
      // With a substitute the real method does not run at all, so nothing it would change is
      // changed.
      const result = substitute
        ? substituted(substitute)
        : await this.context.calls.runMethod(this.caller(), name, params);
      this.send({ msg: 'result', id, ...(result !== undefined && { result }) });
    } catch (failure) {
      this.send({ msg: 'result', id, error: errorRecord(failure) });
    }
    // Sent after a failure as well as after a result.
    this.send({ msg: 'updated', methods: [id] });
  }

  private async subscribe(id: string, name: string, params: unknown[]) {
    try {
      const substitute = await this.announce(`sub ${name}`, params);
      // The socket may have closed during the wait above. Its signOut has then already run, and a
      // subscription begun now would never be stopped.
      if (substitute) substituted(substitute);
      else if (this.socket.readyState === WebSocket.OPEN) {
        // The new one begins before an older one under the same id is stopped. If it fails to
        // begin, the older one stays in place.
        const stop = this.context.calls.findPublication(name)(this.caller(), ...params);
        this.subscriptions.get(id)?.();
        this.subscriptions.set(id, stop);
      }
      this.send({ msg: 'ready', subs: [id] });
    } catch (failure) {
      this.send({ msg: 'nosub', id, error: errorRecord(failure) });
    }
  }

  private unsubscribe(id: string) {
    this.subscriptions.get(id)?.();
    this.subscriptions.delete(id);
    this.send({ msg: 'nosub', id });
  }

  private announce(call: string, params: unknown[]) {
    const { traffic } = this.context;
    traffic.record({
      via: 'ddp',
      call,
      params,
      headers: this.request.headers,
      user: this.user?.username ?? null,
    });
    return traffic.disturb(call);
  }

  private caller(): MethodCall & { session: Session } {
    return { workspace: this.context.workspace, user: this.user, token: this.token, session: this };
  }
}

/** A rule's answer: its body is the result, or with a failing status the error. */
function substituted({ status, body }: Substitute): unknown {
  if (status >= 400) throw new SubstitutedError(status, body);
  return body;
}

class SubstitutedError extends Error {
  readonly record: object;

  constructor(status: number, body: unknown) {
    super('Set by a rule');
    // The body comes last, so an error field of its own replaces the status: 403 with { error: 'x'
    // } gives 'x'.
    this.record = { error: status, ...(body as object) };
  }
}

/** An error as the caller of a method or subscription gets it. */
export function errorRecord(failure: unknown): object {
  if (failure instanceof SubstitutedError) return failure.record;
  if (failure instanceof CallError) {
    const { error, reason, message, options } = failure;
    return { isClientSafe: true, error, reason, message, details: options.details };
  }
  // The details stay in the server's log, and the client gets a general error 500.
  console.error(failure);
  return {
    isClientSafe: true,
    error: 500,
    reason: 'Internal server error',
    message: 'Internal server error [500]',
  };
}
