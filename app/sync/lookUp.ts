import type { Model } from '@nozbe/watermelondb';

import type { ServerDatabase } from '@/database';

import type { ServerContext } from './context';

/** Answers null also when there is no id to look for, or when the record can't be read. */
export const lookUp =
  <R extends Model>(find: (database: ServerDatabase, id: string) => Promise<R | null>) =>
  async ({ database }: ServerContext, id: string | null | undefined): Promise<R | null> =>
    id ? find(database, id).catch(() => null) : null;
