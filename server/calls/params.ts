import { CallError } from './errors';

/** A text that the call can't do without. */
export function requireText(params: Record<string, unknown>, name: string): string {
  const value = params[name];
  if (typeof value === 'string' && value !== '') return value;
  throw new CallError('error-invalid-params', `The parameter "${name}" is required`);
}

export const asRecord = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : {};

/** Queries carry records as JSON text. */
export function queryRecord(query: URLSearchParams, name: string): Record<string, unknown> {
  const text = query.get(name);
  if (!text) return {};
  try {
    return asRecord(JSON.parse(text));
  } catch {
    throw new CallError('error-invalid-query', `Invalid query parameter provided: "${text}"`);
  }
}

/** The time after which changes are asked for; none asks for everything. */
export const updatedSince = (query: URLSearchParams) => dateIn(query, 'updatedSince');

export function dateIn(query: URLSearchParams, name: string): Date | undefined {
  const text = query.get(name);
  if (!text) return undefined;
  const date = new Date(text);
  if (!Number.isNaN(date.getTime())) return date;
  throw new CallError(`error-${name}-param-invalid`, `The "${name}" parameter must be a valid date`);
}
