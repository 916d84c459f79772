/*
 * Adds to the stored message its link to the room, which goes through `rid` here, while among the
 * replies that column holds the thread's id.
 */
import type { Relation } from '@nozbe/watermelondb';
import { field, relation } from '@nozbe/watermelondb/decorators';

import { json } from './fields';
import { StoredMessage } from './StoredMessage';
import type { SubscriptionRecord } from './SubscriptionRecord';

export const TABLE_NAME = 'threads';

/** The message that a thread hangs on. */
export class ThreadRecord extends StoredMessage {
  static readonly table = TABLE_NAME;

  /**
   * The other end of `threads` among the room's associations: both name `rid`, and joins of the
   * two tables go by it.
   */
  static associations = { subscriptions: { type: 'belongs_to', key: 'rid' } } as const;

  @relation('subscriptions', 'rid') subscription!: Relation<SubscriptionRecord>;
  @field('alias') alias!: string | null;
  @json('parse_urls') parseUrls: unknown;
  @field('tmid') tmid!: string | null;
}
