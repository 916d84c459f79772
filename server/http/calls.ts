/*
 * Answers the requests that the server handles itself, over REST or at plain addresses. isOwnCall
 * picks them out, and answerCall takes each one through reading the body, finding the caller,
 * recording it as traffic and running it in the registry. The test controls can put an answer of
 * their own in place of the last step. Whatever is thrown on the way ends in refusal, which turns
 * it into a reply.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { CallError } from '../calls/errors';
import type { Calls } from '../calls/registry';
import { json, Reply } from '../calls/reply';
import type { Traffic } from '../control/traffic';
import type { Workspace } from '../workspace/workspace';
import { findCaller, findSecondFactor, readBody, sendReply } from './request';

const API = '/api/v1/';

/** Whether an address is the server's own, not the app's. */
export function isOwnCall(calls: Calls, request: IncomingMessage, { pathname }: URL): boolean {
  // A path under /api/ counts even when no call is registered for it, so a mistyped call is not
  // answered with a page of the app. Other paths need a registered route.
  return pathname.startsWith('/api/') || calls.findRest(verb(request), pathname) !== undefined;
}

export async function answerCall(
  { calls, traffic, workspace }: { calls: Calls; traffic: Traffic; workspace: Workspace },
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) {
  const isApi = url.pathname.startsWith(API);
  // GET /api/v1/me becomes "GET me", while a path outside the API keeps its slash, as in "GET
  // /avatar/demo". Traffic is recorded and disturbed under this name.
  const name = `${verb(request)} ${isApi ? url.pathname.slice(API.length) : url.pathname}`;
  try {
    // A body that can't be read throws here, so such a call is refused without being recorded.
    const body = await readBody(request);
    const caller = findCaller(workspace, request, url);
    traffic.record({
      via: isApi ? 'rest' : 'http',
      call: name,
      params: { ...Object.fromEntries(url.searchParams), ...withoutContents(body) },
      headers: request.headers,
      user: caller?.user.username ?? null,
    });
    // With a substitute the registry is never asked, so the call leaves the workspace as it was.
    const substitute = await traffic.disturb(name);
    if (substitute) return sendReply(response, substituted(substitute));

    const reply = await calls.runRest(verb(request), url.pathname, {
      workspace,
      ...caller,
      secondFactor: findSecondFactor(request),
      headers: request.headers,
      origin: url.origin,
      query: url.searchParams,
      body,
    });
    sendReply(response, reply);
  } catch (failure) {
    sendReply(response, refusal(failure));
  }
}

/** Files of a form by what they are called, not by their bytes. */
const withoutContents = (body: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(body).map(([name, value]) => [
      name,
      value instanceof File ? { name: value.name, type: value.type, size: value.size } : value,
    ]),
  );

/**
 * HEAD runs as GET, since Node itself leaves the body out of an answer to HEAD.
 */
const verb = ({ method = 'GET' }: IncomingMessage) => (method === 'HEAD' ? 'GET' : method);

/** A text is sent as it is, so that tests can also send what is no JSON. */
const substituted = ({ status, body }: { status: number; body: unknown }) =>
  typeof body === 'string' ? new Reply(status, { 'Content-Type': 'text/plain' }, body) : json(status, body);

/** How a caller over REST is told that something went wrong. */
export function refusal(failure: unknown): Reply {
  // Only a CallError carries words meant for the client. Anything else goes to the console in full
  // and to the client as a bare 500.
  if (!(failure instanceof CallError)) {
    console.error(failure);
    return json(500, { success: false, error: 'Internal server error' });
  }
  const { error, reason, message, options } = failure;
  const { status = 400, details } = options;
  // A 401 has a shape of its own: the code stands in "error" and the reason in "message", where
  // other failures use "errorType" and "error".
  if (status === 401) return json(401, { status: 'error', error, message: reason, details });
  return json(status, { success: false, error: message, errorType: error, details });
}
