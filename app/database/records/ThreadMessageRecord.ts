/*
 * Adds to the stored message the two ids that place a reply: `rid` holds its thread's, so that the
 * room is reached through `subscription_id` instead.
 */
import type { Relation } from '@nozbe/watermelondb';
import { field, relation } from '@nozbe/watermelondb/decorators';

import { json } from './fields';
import { StoredMessage } from './StoredMessage';
import type { SubscriptionRecord } from './SubscriptionRecord';

export const TABLE_NAME = 'thread_messages';

/** A reply, filed under its thread. */
export class ThreadMessageRecord extends StoredMessage {
  static readonly table = TABLE_NAME;

  /**
   * Has to name the same key as the relation below and as `thread_messages` among the room's
   * associations, or joins look in the wrong column.
   */
  static associations = { subscriptions: { type: 'belongs_to', key: 'subscription_id' } } as const;

  @relation('subscriptions', 'subscription_id') subscription!: Relation<SubscriptionRecord>;
  /** The thread's id, not the room's. */
  @field('rid') rid!: string;
  @field('alias') alias!: string | null;
  @json('parse_urls') parseUrls: unknown;
}
