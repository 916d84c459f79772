interface Options {
  status?: number;
  details?: unknown;
  /** The reason is meant for the user, who has no use for the error's id. */
  plain?: boolean;
}

/** A refusal that the caller is told about, over REST and over a socket alike. */
export class CallError extends Error {
  constructor(
    readonly error: string | number,
    readonly reason: string,
    readonly options: Options = {},
  ) {
    super(options.plain ? reason : `${reason} [${error}]`);
  }
}

export const notAllowed = (reason = 'Not allowed') =>
  new CallError('error-not-allowed', reason, { status: 403 });
export const notFound = (reason = 'Not found') => new CallError('error-not-found', reason, { status: 404 });
/** Refused in words that the app shows as they are. */
export const refusedPlainly = (text: string) => new CallError('error-refused', text, { plain: true });
/** Refused with nothing but an id, for which the app has words of its own. */
export const refusedById = (id: string) => new CallError(id, id, { plain: true });
export const lastOwner = () =>
  new CallError(
    'error-you-are-last-owner',
    'You are the last owner. Please set new owner before leaving the room.',
  );
