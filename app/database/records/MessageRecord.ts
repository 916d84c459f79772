import type { Relation } from '@nozbe/watermelondb';
import { field, relation } from '@nozbe/watermelondb/decorators';

import { json } from './fields';
import { StoredMessage } from './StoredMessage';
import type { SubscriptionRecord } from './SubscriptionRecord';

export const TABLE_NAME = 'messages';

/** A message in the history of its room, replies in threads included. */
export class MessageRecord extends StoredMessage {
  static readonly table = TABLE_NAME;

  static associations = { subscriptions: { type: 'belongs_to', key: 'rid' } } as const;

  @relation('subscriptions', 'rid') subscription!: Relation<SubscriptionRecord>;
  @field('alias') alias!: string;
  @json('parse_urls') parseUrls: unknown;
  /** Of a reply: the head of its thread, what that is called, and whether the reply shows in the room too. */
  @field('tmid') tmid!: string | null;
  @field('tmsg') tmsg!: string | null;
  @field('tshow') tshow!: boolean | null;
}
