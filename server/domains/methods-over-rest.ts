/*
 * Runs server methods for REST callers: readCall unpacks id and params, runMethod runs the method
 * named in the path, and the outcome goes back as EJSON text under the same id.
 */
import { CallError } from '../calls/errors';
import { parse, stringify } from '../ddp/ejson';
import { errorRecord } from '../ddp/session';
import type { Services } from './services';

/** Clients may send server methods over REST: the call and its answer are EJSON texts inside the bodies. */
export function addMethodsOverRest({ calls }: Services) {
  calls.rest('POST method.call/:name', async ({ body, path, ...caller }) => {
    const { id, params } = readCall(body.message);
    const answer = { msg: 'result', id };
    try {
      const result = await calls.runMethod(caller, path.name ?? '', params);
      return { message: stringify({ ...answer, result }) };
    } catch (failure) {
      // A failing method still gets an ordinary answer with the error inside; an unreadable call
      // throws before the try.
      return { message: stringify({ ...answer, error: errorRecord(failure) }) };
    }
  });
}

function readCall(message: unknown): { id: unknown; params: unknown[] } {
  try {
    const { id, params = [] } = parse(String(message)) as { id?: unknown; params?: unknown[] };
    // Missing params count as an empty list; anything else that is no list is refused below.
    if (Array.isArray(params)) return { id, params };
  } catch {
    // Told below.
  }
  throw new CallError('error-invalid-params', 'The body needs a "message" with the call as EJSON text');
}
