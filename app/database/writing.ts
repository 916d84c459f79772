import { type Collection, type Database, Model, Q, type TableSchema } from '@nozbe/watermelondb';
import { sanitizedRaw } from '@nozbe/watermelondb/RawRecord';

import { oneFor } from '@/lib/oneFor';

type Prepared = Model | null | undefined | false;

/**
 * Writes in one go what `prepare` returns. It has no room for a wait: whatever has to be fetched or decrypted is at hand
 * before.
 */
export const saveBatch = (database: Database, prepare: () => Prepared[]): Promise<void> =>
  database.write(() => database.batch(prepare() as Model[]));

/** Null when there is none. Fails only when the database does. */
export async function findRecord<R extends Model>(collection: Collection<R>, id: string): Promise<R | null> {
  const [record] = await collection.query(Q.where('id', id)).fetch();
  return record ?? null;
}

/** Those of these ids that there are, by id. Of what is in memory only whether it is still stored has to be read. */
export async function findRecords<R extends Model>(
  collection: Collection<R>,
  ids: Iterable<string>,
): Promise<Map<string, R>> {
  const held = new Map<string, R>();
  const others: string[] = [];
  for (const id of ids) {
    const record = collection._cache.get(id);
    if (record) held.set(id, record);
    else others.push(id);
  }
  const find = (wanted: string[]) => collection.query(Q.where('id', Q.oneOf(wanted)));
  const [stored, read] = await Promise.all([
    held.size ? find([...held.keys()]).fetchIds() : [],
    others.length ? find(others).fetch() : [],
  ]);
  // One may have gone and come anew meanwhile.
  const records = [...stored.map((id) => collection._cache.get(id) ?? held.get(id)!), ...read];
  return new Map(records.map((record) => [record.id, record]));
}

/**
 * Thousands of records come at once: to copy this for each is far less work than to put a row together. It is a copy itself,
 * since some engines are slow to copy what was put together name by name.
 */
const emptyRow = oneFor((table: TableSchema) => ({ ...sanitizedRaw({}, table) }));

/** Prepares a record that has the server's id for the thing stored. */
export const prepareCreate = <R extends Model>(
  collection: Collection<R>,
  id: string,
  fill: (record: R) => void,
): R => {
  const record = collection._cache.recordInsantiator({ ...emptyRow(collection.schema), id });
  record._preparedState = 'create';
  record._isEditing = true;
  fill(record);
  record._isEditing = false;
  return record;
};

/** Prepares the change of the record that was found, or a new one. */
export const prepareSave = <R extends Model>(
  collection: Collection<R>,
  id: string,
  found: R | null | undefined,
  fill: (record: R) => void,
): R => found?.prepareUpdate(fill) ?? prepareCreate(collection, id, fill);

/** What writes the columns of a class's records, by the names that these have there. */
const settersOf = oneFor(({ prototype }: { prototype: object }) => {
  const setters = new Map<string, (value: unknown) => void>();
  for (let level = prototype; level !== Model.prototype; level = Object.getPrototypeOf(level)) {
    for (const [name, { set, enumerable }] of Object.entries(Object.getOwnPropertyDescriptors(level))) {
      // Relations and lists of children are not enumerable.
      if (set && enumerable && !setters.has(name)) setters.set(name, set);
    }
  }
  return setters;
});

/** There is nothing to empty in it, and thousands come at once. */
const isNew = (record: Model) => record._preparedState === 'create';

/** Copies a server's object onto a record: what is a field of it is stored, all else is left out. */
export function assignFields(record: Model, values: object): void {
  const setters = settersOf(record.constructor);
  const source = values as Record<string, unknown>;
  const isEmpty = isNew(record);
  for (const name of Object.keys(values)) {
    const value = source[name];
    if (!isEmpty || (value ?? null) !== null) setters.get(name)?.call(record, value);
  }
}

/** The same for an object that came whole: of the fields that are `told` wherever they have a value, it empties the others. */
export function replaceFields(record: Model, values: object, told: readonly string[]): void {
  if (isNew(record)) return assignFields(record, values);
  const stored = record as unknown as Record<string, unknown>;
  const source = values as Record<string, unknown>;
  const lacking = told.filter((name) => source[name] === undefined && (stored[name] ?? null) !== null);
  assignFields(record, { ...values, ...Object.fromEntries(lacking.map((name) => [name, null])) });
}
