import { Cancelled } from '@/lib/cancelled';
import { networkFailure, Unanswered } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';

type RestCall = {
  method: 'GET' | 'POST' | 'DELETE';
  address: string;
  headers: Record<string, string>;
  body?: object;
  signal?: AbortSignal;
  /** In milliseconds. */
  limit?: number;
  /** Hears when the server answered, by its own clock, where the answer says so. */
  onDated?(time: number): void;
};

/** As long as servers commonly let an answer take. Android would wait for ever, maybe with the screen covered. */
const ANSWER_LIMIT = 60_000;

const toText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value));

/** Address of an endpoint below /api/v1/, whose own parts come encoded. Fields without a value are left out. */
export function restAddress(server: string, endpoint: string, query: object = {}): string {
  const address = `${server}/api/v1/${endpoint}`;
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(toText(value))}`);
  if (pairs.length === 0) return address;
  return `${address}${address.includes('?') ? '&' : '?'}${pairs.join('&')}`;
}

/** The request broke. Only who knows that there was no line can tell that nothing came of it. */
export class BrokenOff extends Unanswered {}

/**
 * A request that carries a user's credentials. It follows no redirect: the login headers would go along to
 * wherever that leads. What is called off by its signal rejects with `Cancelled`.
 */
export async function fetchPrivately(address: string, options: RequestInit): Promise<Response> {
  try {
    return await fetch(address, { ...options, redirect: 'error' });
  } catch (error) {
    throw options.signal?.aborted ? new Cancelled() : new BrokenOff(String(error));
  }
}

/** Calls a request off, with the reading of its answer, where that takes too long. */
export async function inTime<Answer>(
  request: (signal: AbortSignal) => Promise<Answer>,
  { limit = ANSWER_LIMIT, signal }: { limit?: number; signal?: AbortSignal | null } = {},
): Promise<Answer> {
  const controller = new AbortController();
  const abort = () => controller.abort();
  const timer = setTimeout(abort, limit);
  signal?.addEventListener('abort', abort);
  if (signal?.aborted) abort();
  try {
    return await request(controller.signal);
  } catch (error) {
    const isLate = controller.signal.aborted && !signal?.aborted;
    throw isLate ? new Unanswered(`No answer within ${limit} ms`) : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

/** What is refused rejects with a `Refusal`; its data is an empty record when the body can't be read. */
export async function callRest<Reply>({ limit, signal, ...call }: RestCall): Promise<Reply> {
  // A file takes the time that it takes.
  if (call.body instanceof FormData) return callOnce(call, signal);
  return inTime((ownSignal) => callOnce(call, ownSignal), { limit, signal });
}

async function callOnce<Reply>(
  { method, address, headers, body, onDated }: Omit<RestCall, 'signal' | 'limit'>,
  signal: AbortSignal | undefined,
): Promise<Reply> {
  // The system alone knows the boundary that a form's content type has to name.
  const isForm = body instanceof FormData;
  const response = await fetchPrivately(address, {
    method,
    headers: { ...(!isForm && { 'Content-Type': 'application/json' }), ...headers },
    body: method === 'GET' ? undefined : isForm ? body : JSON.stringify(body ?? {}),
    signal,
  });
  // In a browser only the page's own server shows it.
  const time = Date.parse(response.headers.get('Date') ?? '');
  if (time) onDated?.(time);
  const { status } = response;
  const isRefused = status >= 400 && status < 600;
  let data: unknown;
  try {
    data = await response.json();
  } catch (error) {
    if (signal?.aborted) throw new Cancelled();
    // Chat servers answer in JSON: a page comes from somewhere on the way.
    const isPage = Object(error).name === 'SyntaxError';
    if (!isRefused) throw isPage ? networkFailure(error) : new Unanswered(String(error));
    data = {};
  }
  // The description may go into a crash report, and a query holds what the user looked for.
  if (isRefused) throw new Refusal({ status, data }, `${status} ${method} ${address.replace(/\?.*/s, '')}`);
  return data as Reply;
}
