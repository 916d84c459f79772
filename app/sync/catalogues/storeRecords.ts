import { assignFields, findRecords, prepareSave, saveBatch, type TableName } from '@/database';
import { readIdentified } from '@/lib/shapes';

import { isCurrent, type ServerContext } from '../context';

/** What the server tells of things that it names by `_id`; whatever lacks one is left out. */
export function byId<Item extends { _id: string }>(list: Item[] | undefined): Map<string, Item> {
  return new Map((readIdentified<Item>(list) ?? []).map((item) => [item._id, item]));
}

/** When the newest record changed, for asking the server what has changed since. Dates still to come say nothing of that. */
export async function findNewestChange(
  { client, database }: ServerContext,
  table: 'permissions' | 'custom_emojis',
): Promise<string | undefined> {
  const records = await database.get(table).query().fetch();
  const times = records.map(({ _updatedAt }) => _updatedAt?.getTime() ?? 0);
  const newest = Math.max(0, ...times.filter((time) => time <= client.serverTime()));
  return newest ? new Date(newest).toISOString() : undefined;
}

/**
 * Creates or updates a record for each thing told, by its id, and removes those that are gone, with `isWhole` all that are not
 * told. Answers whether anything was stored: not when there is nothing to store, nor when the server has been left meanwhile.
 */
export async function storeRecords(
  context: ServerContext,
  table: TableName,
  told: Map<string, object>,
  gone: Iterable<string> = [],
  isWhole = false,
): Promise<boolean> {
  const removed = new Set(gone);
  if (!told.size && !removed.size) return false;
  const collection = context.database.get(table);
  if (isWhole) for (const id of await collection.query().fetchIds()) if (!told.has(id)) removed.add(id);
  const records = await findRecords(collection, [...told.keys(), ...removed]);
  const prepare = () => [
    ...[...told]
      .filter(([id]) => !removed.has(id))
      .map(([id, fields]) =>
        prepareSave(collection, id, records.get(id), (row) => assignFields(row, fields)),
      ),
    ...[...removed].map((id) => records.get(id)?.prepareDestroyPermanently()),
  ];
  await saveBatch(context.database, () => (isCurrent(context) ? prepare() : []));
  return isCurrent(context);
}
