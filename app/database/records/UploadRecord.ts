import type { Relation } from '@nozbe/watermelondb';
import { date, field, relation } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { json } from './fields';
import { readRefusal, readTexts } from './shapes';
import type { SubscriptionRecord } from './SubscriptionRecord';
import type { Refused } from './types';

export const TABLE_NAME = 'uploads';

/** A file on its way to a room, or one that failed; its id is the file's path. */
export class UploadRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  static associations = { subscriptions: { type: 'belongs_to', key: 'rid' } } as const;

  @relation('subscriptions', 'rid') subscription!: Relation<SubscriptionRecord>;
  /** The room's title as it was sent there: its user may be in it no more. */
  @field('room_name') roomName!: string | null;
  @field('path') path!: string | null;
  @field('name') name!: string | null;
  @field('description') description!: string | null;
  @field('size') size!: number;
  @field('type') type!: string | null;
  @field('store') store!: string | null;
  /** In per cent. */
  @field('progress') progress!: number;
  @field('error') error!: boolean;
  /** Why it failed, where the server said so. */
  @json('refusal', readRefusal) refusal?: Refused | null;
  /** Id of the thread that the file is sent to. */
  @field('tmid') tmid!: string | null;
  /** Of a voice message, in seconds. */
  @field('duration') duration!: number | null;
  /** When it was first tried, by the server's clock. */
  @date('begun_at') begunAt!: Date | null;
  /** Ids of the server's files that other uploads under this name have become. */
  @json('not_as', readTexts) notAs?: string[];
}
