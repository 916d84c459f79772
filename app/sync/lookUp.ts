import type { Collection, Model } from '@nozbe/watermelondb';

import { findRecord, type ServerDatabase } from '@/database';

import type { ServerContext } from './context';

/** Answers null also when there is no id to look for, or when the record can't be read. */
export const lookUp =
  <R extends Model>(open: (database: ServerDatabase) => Collection<R>) =>
  async ({ database }: ServerContext, id: string | null | undefined): Promise<R | null> =>
    id ? findRecord(open(database), id).catch(() => null) : null;
