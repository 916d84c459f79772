import type { IncomingHttpHeaders } from 'node:http';
import type { Session } from '../ddp/session';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { CallError } from './errors';
import { asRecord } from './params';
import { json, Reply } from './reply';
import type { SecondFactor } from './second-factor';

interface Call {
  workspace: Workspace;
  user?: User;
  /** The token that the caller signed in with. */
  token?: string;
  secondFactor?: SecondFactor;
}

export interface RestCall extends Call {
  headers: IncomingHttpHeaders;
  /** The address under which the caller reaches this server, such as "http://localhost:3000". */
  origin: string;
  /** Values of the ":name" pieces of the route. */
  path: Record<string, string>;
  query: URLSearchParams;
  body: Record<string, unknown>;
}

export interface MethodCall extends Call {
  /** Absent when the method was called over REST. */
  session?: Session;
}

export interface SubscriptionCall extends Call {
  session: Session;
}

type SignedIn<C extends Call> = C & { user: User; token: string };
type Answer = object | void | Promise<object | void>;

export type RestHandler = (call: RestCall) => Answer;
export type MethodHandler = (call: MethodCall, ...params: unknown[]) => unknown;
/** Starts the data flow and answers how to end it. */
export type Publication = (call: SubscriptionCall, ...params: unknown[]) => () => void;

interface Pattern {
  method: string;
  pieces: string[];
  handler: RestHandler;
}

export const pathOf = (address: string) => (address.startsWith('/') ? address : `/api/v1/${address}`);

/**
 * Everything a client can call. Each domain adds its own calls when the server starts.
 *
 * REST calls are named by verb and address: "GET settings.public" is found under /api/v1/, an address that
 * begins with "/" stands for itself. A plain record that a REST handler returns is sent with `success: true`.
 */
export class Calls {
  private exact = new Map<string, RestHandler>();
  private patterns: Pattern[] = [];
  private methods = new Map<string, MethodHandler>();
  private publications = new Map<string, Publication>();

  /** A REST call for signed-in users. */
  rest(name: string, handler: (call: SignedIn<RestCall>) => Answer) {
    this.openRest(name, (call) => handler(signedIn(call)));
  }

  /** A REST call for everyone. */
  openRest(name: string, handler: RestHandler) {
    const [method = '', address = ''] = name.split(' ');
    const path = pathOf(address);
    if (path.includes(':')) this.patterns.push({ method, pieces: path.split('/'), handler });
    else this.exact.set(`${method} ${path}`, handler);
  }

  /** A server method for signed-in users. */
  method(name: string, handler: (call: SignedIn<MethodCall>, ...params: unknown[]) => unknown) {
    this.openMethod(name, (call, ...params) => handler(signedIn(call), ...params));
  }

  /** A server method for everyone. */
  openMethod(name: string, handler: MethodHandler) {
    this.methods.set(name, handler);
  }

  publication(name: string, publication: Publication) {
    this.publications.set(name, publication);
  }

  findRest(method: string, path: string): { handler: RestHandler; path: Record<string, string> } | undefined {
    const exact = this.exact.get(`${method} ${path}`);
    if (exact) return { handler: exact, path: {} };
    const pieces = path.split('/');
    for (const pattern of this.patterns) {
      const values = pattern.method === method && match(pattern.pieces, pieces);
      if (values) return { handler: pattern.handler, path: values };
    }
    return undefined;
  }

  async runRest(method: string, path: string, call: Omit<RestCall, 'path'>): Promise<Reply> {
    const found = this.findRest(method, path);
    if (!found) throw new CallError('error-endpoint-not-found', 'API endpoint not found', { status: 404 });
    const result = await found.handler({ ...call, path: found.path });
    return result instanceof Reply ? result : json(200, { ...result, success: true });
  }

  async runMethod(call: MethodCall, name: string, params: unknown[]): Promise<unknown> {
    const handler = this.methods.get(name);
    if (!handler) throw new CallError(404, `Method '${name}' not found`, { status: 404 });
    const secondFactor = secondFactorIn(params);
    return secondFactor
      ? handler({ ...call, secondFactor }, ...params.slice(0, -1))
      : handler(call, ...params);
  }

  findPublication(name: string): Publication {
    const publication = this.publications.get(name);
    if (!publication) throw new CallError(404, `Subscription '${name}' not found`);
    return publication;
  }
}

/** Over a socket it comes as one more parameter, once given with every later call. */
function secondFactorIn(params: unknown[]): SecondFactor | undefined {
  const { twoFactorCode, twoFactorMethod } = asRecord(params.at(-1));
  return typeof twoFactorCode === 'string'
    ? { code: twoFactorCode, method: String(twoFactorMethod) }
    : undefined;
}

function signedIn<C extends Call>(call: C): SignedIn<C> {
  if (!call.user || !call.token) {
    throw new CallError('error-not-authorized', 'You must be logged in to do this.', { status: 401 });
  }
  return call as SignedIn<C>;
}

function match(pattern: string[], pieces: string[]): Record<string, string> | undefined {
  if (pattern.length !== pieces.length) return undefined;
  const values: Record<string, string> = {};
  for (const [index, expected] of pattern.entries()) {
    const piece = pieces[index] ?? '';
    if (expected.startsWith(':')) values[expected.slice(1)] = decodeURIComponent(piece);
    else if (expected !== piece) return undefined;
  }
  return values;
}
