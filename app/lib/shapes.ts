/**
 * What a server or an app on it sends may hold anything, and so may what was stored of it. A reader answers the part that
 * has the expected shape, and nothing where there is none.
 */
export type Read<T> = (value: unknown) => T | undefined;

export const text: Read<string> = (value) =>
  typeof value === 'number' ? String(value) : typeof value === 'string' ? value : undefined;

const DIRECTION_CONTROLS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/**
 * What others chose to be called, or to call something. Its letters run the way they do in their language; marks that turn
 * them round could make a program look like a picture, and would turn the text around them too.
 */
export const name: Read<string> = (value) => text(value)?.replace(DIRECTION_CONTROLS, '');

/**
 * SQLite reads a text only as far as a NUL, so that one record would pass for another. No address holds half of a sign that
 * takes two. And by this beginning the app finds rows of its own among the messages: see `sync/messages/markers.ts`.
 */
const UNBEARABLE = /\0|[\ud800-\udfff]|^load-more-/u;
/** Ids are asked for in addresses, which servers take only up to some length. */
const LONGEST_ID = 1000;
/** What one character may become in an address: three bytes, each written as a sign and two digits. */
const LONGEST_CHARACTER = 9;

const fitsAddress = (text: string) =>
  text.length * LONGEST_CHARACTER <= LONGEST_ID || encodeURIComponent(text).length <= LONGEST_ID;

/**
 * What a record is found by. Anybody who writes a message may choose its id, so that each is read by this before anything is
 * stored or looked for under it.
 */
export const id: Read<string> = (value) =>
  typeof value === 'string' && value && !UNBEARABLE.test(value) && fitsAddress(value) ? value : undefined;

export const number: Read<number> = (value) => (Number.isFinite(value) ? (value as number) : undefined);

export const time: Read<Date | string> = (value) => {
  const isTime = value instanceof Date || typeof value === 'string' || typeof value === 'number';
  return isTime && !Number.isNaN(new Date(value).getTime()) ? (value as Date | string) : undefined;
};

export const list =
  <T>(read: Read<T>): Read<T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((each) => each !== undefined) : undefined;

/** Whether it has named fields at all. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Fields that are not named stay as they are; the required ones must be there. */
export function record<T extends object>(
  fields: { [Name in keyof T]?: Read<T[Name]> },
  required: (keyof T)[] = [],
) {
  const readers = Object.entries(fields) as [keyof T, Read<T[keyof T]>][];
  return (value: unknown): T | undefined => {
    if (!isRecord(value)) return undefined;
    const result = { ...value } as T;
    for (const [name, read] of readers) {
      if (!(name in result)) continue;
      const found = read(result[name]);
      if (found === undefined) delete result[name];
      else result[name] = found;
    }
    return required.every((name) => name in result) ? result : undefined;
  };
}

/** Those of a list that have an id, whatever else they hold: one odd record leaves out no other. */
export const readIdentified = <T extends { _id: string }>(value: unknown): T[] | undefined =>
  list(record<{ _id: string }>({ _id: id }, ['_id']))(value) as T[] | undefined;
