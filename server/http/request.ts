/*
 * Holds what the handlers share for reading requests and writing replies. readBody turns JSON or a
 * form into one kind of record, so calls needn't know how their parameters were sent. findCaller
 * and findSecondFactor take the user's proofs from the request, and sendReply writes a finished
 * Reply. Unreadable or oversized bodies are thrown as CallError, for the code that answers the
 * call to turn into a reply.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { CallError } from '../calls/errors';
import type { Reply } from '../calls/reply';
import type { SecondFactor } from '../calls/second-factor';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';

const MEGABYTE = 1024 * 1024;
/**
 * A body of exactly 10,485,760 bytes still passes; one byte more is refused.
 */
const LARGEST_BODY = 10 * MEGABYTE;
/** Above what any workspace allows for files, which is checked where they arrive. */
const LARGEST_FORM = 256 * MEGABYTE;

/** Apps of other origins call this server too, with these headers of theirs. */
const CROSS_ORIGIN = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, DELETE, HEAD, OPTIONS',
  'Access-Control-Allow-Headers':
    'Accept, Authorization, Cache-Control, Content-Type, Range, User-Agent, X-Auth-Token, X-Requested-With, ' +
    'X-User-Id, x-2fa-code, x-2fa-method, timestamp, token',
  'Access-Control-Max-Age': '600',
};

/**
 * Must run before the head is written. The headers wait on the response and are merged with those
 * given to writeHead later.
 */
export function allowCrossOrigin(response: ServerResponse) {
  for (const [name, value] of Object.entries(CROSS_ORIGIN)) response.setHeader(name, value);
}

export async function readBody(request: IncomingMessage): Promise<Record<string, unknown>> {
  const type = request.headers['content-type'] ?? '';
  const isForm = type.startsWith('multipart/form-data');
  const largest = isForm ? LARGEST_FORM : LARGEST_BODY;
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    // Counts what really arrives instead of relying on the announced length, and stops before the
    // chunk over the limit is kept.
    size += chunk.length;
    if (size > largest) throw new CallError('error-too-large', 'The body is too large', { status: 413 });
    chunks.push(chunk);
  }
  // Calls without a body, such as most GETs, get an empty record instead of an error.
  if (size === 0) return {};
  if (isForm) return readForm(Buffer.concat(chunks), type);
  try {
    const body: unknown = JSON.parse(Buffer.concat(chunks).toString());
    // Lists, null, numbers and texts are valid JSON but hold no named parameters, so they fall
    // through to the same error as broken JSON.
    if (typeof body === 'object' && body !== null && !Array.isArray(body))
      return body as Record<string, unknown>;
  } catch {
    // Told below.
  }
  throw new CallError('error-invalid-body', 'The body must be a JSON record');
}

async function readForm(content: Buffer, type: string): Promise<Record<string, unknown>> {
  try {
    // Response brings a parser for forms. It needs the whole content type, since the boundary
    // between the parts is written there.
    const answer = new Response(new Uint8Array(content), { headers: { 'Content-Type': type } });
    // Files arrive as File objects, other fields as text. If a name occurs twice, the last one
    // wins.
    return Object.fromEntries((await answer.formData()) as unknown as Iterable<[string, unknown]>);
  } catch {
    throw new CallError('error-invalid-body', 'The form is unreadable');
  }
}

/** The code that a client adds once the user has been asked for it. */
export function findSecondFactor({ headers }: IncomingMessage): SecondFactor | undefined {
  const { 'x-2fa-code': code, 'x-2fa-method': method } = headers;
  return typeof code === 'string' ? { code, method: String(method) } : undefined;
}

/**
 * Who calls: by headers, or, where pictures and files are shown from plain addresses, by the query. Id and
 * token must belong together.
 */
export function findCaller(
  workspace: Workspace,
  { headers }: IncomingMessage,
  { pathname, searchParams }: URL,
): { user: User; token: string } | undefined {
  let id: unknown = headers['x-user-id'];
  let token: unknown = headers['x-auth-token'];
  // The query counts only outside /api/ and only if no token came by header, and then both values
  // are taken from it, never one from each place.
  if (!token && !pathname.startsWith('/api/')) {
    id = searchParams.get('zn_uid');
    token = searchParams.get('zn_token');
  }
  if (typeof token !== 'string' || typeof id !== 'string') return undefined;
  // A token that is unknown or belongs to another user gives no caller at all. Whether the call
  // may go on without one is not decided here.
  const user = workspace.tokens.holder(token) === id ? workspace.users.get(id) : undefined;
  return user && { user, token };
}

/**
 * The reply's own headers come last and so win: a page with "no-cache" replaces the "no-store" set
 * here. The length is counted in bytes, because a sign such as "会" takes three of them in UTF-8.
 */
export function sendReply(response: ServerResponse, { status, headers, body }: Reply) {
  response.writeHead(status, {
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'no-store',
    'Content-Length': Buffer.byteLength(body),
    ...headers,
  });
  response.end(body);
}
