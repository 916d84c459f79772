/*
 * Turns HTTP requests under /_control/ into changes of a running server for tests. A request is
 * first checked for where it comes from, then its verb and path become an action name, and its
 * query and body become one record. The action works directly on the shared traffic object or goes
 * to a callback of the controls object. What it returns, at once or later, becomes the reply, and
 * whatever it throws becomes a 400.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { CallError } from '../calls/errors';
import { json, Reply } from '../calls/reply';
import type { OfferedApp } from '../http/app-package';
import { readBody, sendReply } from '../http/request';
import type { Burst } from './filling';
import type { Rule, Traffic } from './traffic';
import type { Visit } from './visiting';

/**
 * The last form is how a socket that serves IPv6 and IPv4 together reports an IPv4 peer.
 */
const LOOPBACK = ['127.0.0.1', '::1', '::ffff:127.0.0.1'];
/**
 * A URL keeps the brackets around an IPv6 host, a socket's peer address has none.
 */
const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]'];

export interface Controls {
  traffic: Traffic;
  /** Starts over with a fresh workspace; without a name with the seed of before. */
  reset: (seed?: string) => void;
  closeSockets: () => void;
  pretendVersion: (version: string) => void;
  /** Puts another version of the app on the operator's web site. */
  offerApp: (offered: Partial<OfferedApp>) => void;
  /** Revokes all tokens of a user. */
  signOut: (username: string) => void;
  changeSettings: (settings: Record<string, unknown>) => void;
  /** Posts many messages to a room in a short time. */
  burst: (username: string, rid: string, burst: Burst) => unknown;
  /** Puts many messages of long ago into a room. */
  fill: (rid: string, count: number) => unknown;
  /** Has a visitor begin a conversation with the service desk, or go on with one. */
  visit: (visit: Visit) => unknown;
  /** Runs a call as another user. */
  act: (username: string, call: string, params: unknown) => Promise<unknown>;
  /** A page that opens a notification in the app beside it. */
  push: (username: string, changes: Record<string, unknown>) => Reply;
}

/** Test controls. They answer on this machine only, and to no page of another origin. */
export async function answerControl(
  controls: Controls,
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) {
  // Clients other than browsers leave this header out, so its absence counts as "none", which
  // browsers send for an address the user typed.
  const { origin, 'sec-fetch-site': site = 'none' } = request.headers;
  // The host name is checked besides the peer, because a foreign name can resolve to this machine
  // too. A missing origin passes, as plain navigation sends none.
  const isLocal =
    LOOPBACK.includes(request.socket.remoteAddress ?? '') &&
    LOOPBACK_HOSTS.includes(url.hostname) &&
    (!origin || origin === url.origin) &&
    ['none', 'same-origin'].includes(String(site));
  if (!isLocal) return sendReply(response, json(403, { success: false, error: 'Only for this machine' }));
  try {
    const action = `${request.method} ${url.pathname.replace('/_control/', '')}`;
    // A body field wins over a query value of the same name. Query values are strings, so a number
    // such as count must come in the body: "?count=5" is refused by wholeNumber.
    const given = { ...Object.fromEntries(url.searchParams), ...(await readBody(request)) };
    // Awaited inside the try, so that a rejected promise is answered below like a thrown error.
    const result = await act(controls, action, given);
    sendReply(response, result instanceof Reply ? result : json(200, result ?? { success: true }));
  } catch (failure) {
    const message = failure instanceof Error ? failure.message : String(failure);
    sendReply(response, json(400, { success: false, error: message }));
  }
}

function act(controls: Controls, action: string, body: Record<string, unknown>): unknown {
  const { traffic } = controls;
  switch (action) {
    case 'POST reset':
      return controls.reset(body.seed === undefined ? undefined : String(body.seed));
    case 'POST rules':
      // New rules go behind those already set, and the first match applies: of two rules for one
      // call with times 1, the older takes the first call and the newer the second.
      traffic.rules.push(...readRules(body.rules));
      return;
    case 'DELETE rules':
      return traffic.endRules();
    case 'GET log':
      return traffic.log;
    case 'DELETE log':
      traffic.log = [];
      return;
    case 'POST sockets':
      return disturbSockets(controls, body.action);
    case 'POST info':
      return controls.pretendVersion(String(body.version));
    case 'POST app':
      return controls.offerApp({
        version: String(body.version),
        isForced: body.force === true,
        notes: String(body.notes ?? '修复了一些问题，聊天更流畅。'),
        cuts: wholeNumber(body, 'cuts', 0),
      });
    case 'POST logout':
      return controls.signOut(String(body.username));
    case 'POST settings':
      return controls.changeSettings(body);
    case 'POST burst':
      return controls.burst(String(body.as), String(body.rid), {
        count: wholeNumber(body, 'count'),
        over: wholeNumber(body, 'over', 0),
        text: String(body.text ?? '消息'),
      });
    case 'POST fill':
      return controls.fill(String(body.rid), wholeNumber(body, 'count'));
    case 'POST visit':
      return controls.visit({
        rid: textIn(body, 'rid'),
        name: textIn(body, 'name') ?? '访客',
        text: textIn(body, 'text') ?? '在吗？',
        department: textIn(body, 'department'),
        leaves: body.leaves === true,
      });
    case 'POST act':
      return controls.act(String(body.as), String(body.call), body.params);
    case 'GET push': {
      const { to, ...changes } = body;
      return controls.push(String(to), changes);
    }
    default:
      throw new CallError('error-unknown-control', `There is no control "${action}"`);
  }
}

/**
 * Keeps a missing field undefined, where String alone would give the text "undefined" and the
 * defaults after ?? would never apply.
 */
const textIn = (body: Record<string, unknown>, name: string) =>
  body[name] === undefined ? undefined : String(body[name]);

function wholeNumber(body: Record<string, unknown>, name: string, otherwise?: number): number {
  // Null counts as missing. Without a default the check below then fails, which makes the field
  // required; 0 is accepted.
  const value = body[name] ?? otherwise;
  if (typeof value === 'number' && Number.isInteger(value) && value >= 0) return value;
  throw new CallError('error-invalid-params', `"${name}" must be a whole number`);
}

function disturbSockets({ traffic, closeSockets }: Controls, action: unknown) {
  switch (action) {
    case 'close':
      return closeSockets();
    case 'silence':
      traffic.state = 'silent';
      return;
    case 'down':
      // Set before the sockets close, so that a client reconnecting at once already meets the
      // refusal.
      traffic.state = 'down';
      return closeSockets();
    case 'restore':
      traffic.state = 'normal';
      return;
    default:
      throw new CallError('error-unknown-action', 'The action is one of close, silence, down, restore');
  }
}

/**
 * One bad entry refuses the whole list before any rule is added. Only the call name is checked;
 * the other fields pass as given.
 */
function readRules(rules: unknown): Rule[] {
  const isRule = (rule: unknown) => typeof (rule as Rule | null)?.call === 'string';
  if (!Array.isArray(rules) || !rules.every(isRule)) {
    throw new CallError('error-invalid-rules', 'Needs {"rules": [{"call": "GET settings.public", ...}]}');
  }
  // The rule's own times overrides the 1, so a rule without it ends after a single call. The copy
  // matters too, as the count is lowered in place with each use.
  return rules.map((rule) => ({ times: 1, ...rule }));
}
