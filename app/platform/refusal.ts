/** Where servers say why. They agree on no one field, nor on what stands in each. */
type Told = Partial<Record<'error' | 'errorType' | 'reason' | 'message' | 'msg' | 'details', unknown>>;

type Answer = Told & { status?: number; data?: unknown; code?: number };

const ID = /^[a-z]+(-\w+)+$/;
/** Some servers repeat the id in brackets at the end of their words. */
const ID_AT_END = /\s*\[([\w-]+)\]$/;

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

/** Whether a server has said nothing but an id, often without its beginning "error-". */
export const isRefusalId = (value: unknown): value is string => typeof value === 'string' && ID.test(value);

/**
 * A server's answer to a call that it did not carry out, with the fields as they came: those of a method at hand,
 * the body of a REST reply in `data`.
 */
export class Refusal extends Error {
  readonly status?: number;
  readonly data?: unknown;
  readonly code?: number;
  readonly msg?: unknown;
  readonly error?: unknown;
  readonly errorType?: unknown;
  readonly reason?: unknown;
  readonly details?: unknown;

  constructor(answer: unknown, description?: string) {
    const { status, data, code, msg, error, errorType, reason, details } = Object(answer) as Answer;
    const told = Object(data === undefined ? answer : data) as Told;
    super(description ?? [told.message, told.msg, told.reason, told.error].find(isText) ?? '');
    this.name = 'Refusal';
    Object.assign(this, { status, data, code, msg, error, errorType, reason, details });
  }

  get told(): Told {
    return this.data === undefined ? this : (Object(this.data) as Told);
  }

  /** Its kind as HTTP numbers it: REST does so in the status, methods in their error. Zero where neither does. */
  get kind(): number {
    const { status, error } = this;
    return status ?? (typeof error === 'number' ? error : 0);
  }

  /** The server's words, with or without an id. */
  get words(): string | undefined {
    const { msg, reason, message, error } = this.told;
    return [msg, reason, message, error].find(isText);
  }
}

export const withoutId = (words: string) => words.replace(ID_AT_END, '');

/** The server's name for the reason, if it gave one. */
export function refusalId(error: unknown): string | undefined {
  if (!(error instanceof Refusal)) return undefined;
  const { told, words } = error;
  return [told.error, told.errorType, words?.match(ID_AT_END)?.[1]].find(isRefusalId);
}

/** Too many requests, or a server that is away behind its proxy: what it answers for now says nothing of it. */
export const isBusy = (status: number | undefined) => [429, 502, 503, 504].includes(status ?? 0);

export const refusalStatus = (error: unknown) => (error instanceof Refusal ? error.status : undefined);
