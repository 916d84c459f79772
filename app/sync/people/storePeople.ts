import { assignFields, findRecords, prepareSave, saveBatch, type UserRecord } from '@/database';

import { isCurrent, type ServerContext } from '../context';

/** What the server says of someone, or a part of it. */
export type Told = { _id: string; username?: string; name?: string; avatarETag?: string };

const FIELDS = ['username', 'name', 'avatarETag'] as const;

const differ = (row: UserRecord, told: Told) =>
  FIELDS.filter((field) => told[field] !== undefined && told[field] !== row[field]);

/**
 * A picture is asked for by its owner's user name, which may have been somebody else's until now, and without one of their own
 * people get one with their initials. So with new names it has a new address: under the old one the former picture is kept.
 */
export const renewPicture = (): Pick<Told, 'avatarETag'> => ({ avatarETag: `${Date.now()}` });

/** Stores who people are, by their ids. */
export async function storePeople(context: ServerContext, people: Iterable<Told>) {
  const told = new Map([...people].map((person) => [person._id, person]));
  const table = context.database.get('users');
  const records = await findRecords(table, told.keys());
  const news = [...told.values()].filter((person) => {
    const row = records.get(person._id);
    return !row || differ(row, person).length;
  });
  if (!news.length) return;
  const prepare = (person: Told) => {
    const row = records.get(person._id);
    const isRenamed = !!row && differ(row, person).some((field) => field !== 'avatarETag' && row[field]);
    return prepareSave(table, person._id, row, (record) =>
      assignFields(record, { ...(isRenamed && renewPicture()), ...person }),
    );
  };
  await saveBatch(context.database, () => (isCurrent(context) ? news.map(prepare) : []));
}
