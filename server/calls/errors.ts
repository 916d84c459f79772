/** A refusal that the caller is told about, over REST and over a socket alike. */
export class CallError extends Error {
  constructor(
    readonly error: string | number,
    readonly reason: string,
    readonly options: { status?: number; details?: unknown } = {},
  ) {
    super(`${reason} [${error}]`);
  }
}

export const notAllowed = (reason = 'Not allowed') =>
  new CallError('error-not-allowed', reason, { status: 403 });
export const notFound = (reason = 'Not found') => new CallError('error-not-found', reason, { status: 404 });
