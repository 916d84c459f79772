import { date, field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { json } from './fields';
import { readTexts } from './shapes';

export const TABLE_NAME = 'custom_emojis';

/** An emoji of the server's own; its id is the server's. */
export class CustomEmojiRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('name') name!: string | null;
  @json('aliases', readTexts) aliases?: string[];
  @field('extension') extension!: string;
  @date('_updated_at') _updatedAt!: Date;
}
