import { field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';

export const TABLE_NAME = 'frequently_used_emojis';

/** How often the user picked an emoji; its id is the emoji's name. */
export class FrequentlyUsedEmojiRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('content') content!: string | null;
  @field('extension') extension!: string | null;
  @field('is_custom') isCustom!: boolean;
  @field('count') count!: number;
}
