import { Model } from '@nozbe/watermelondb';
import { field } from '@nozbe/watermelondb/decorators';

export const TABLE_NAME = 'frequently_used_emojis';

/** How often the user picked an emoji; its id is the emoji's name. */
export class FrequentlyUsedEmojiRecord extends Model {
  static readonly table = TABLE_NAME;

  @field('content') content!: string | null;
  @field('extension') extension!: string | null;
  @field('is_custom') isCustom!: boolean;
  @field('count') count!: number;
}
