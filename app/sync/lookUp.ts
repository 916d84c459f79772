import type { Model } from '@nozbe/watermelondb';

import { findRecord } from '@/database';

import type { ServerContext } from './context';

/** Answers null also when there is no id to look for, or when the record can't be read. */
export const lookUp =
  <R extends Model>(table: string) =>
  async ({ database }: ServerContext, id: string | null | undefined): Promise<R | null> =>
    id ? findRecord(database.get<R>(table), id).catch(() => null) : null;
