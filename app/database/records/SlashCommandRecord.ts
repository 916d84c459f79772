/*
 * Maps rows of `slash_commands` to records, each property reading the column that its decorator
 * names.
 */
import { field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';

export const TABLE_NAME = 'slash_commands';

/** A command; its id is the word behind the slash. */
export class SlashCommandRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('params') params!: string | null;
  @field('description') description!: string | null;
  /**
   * May be null as well as false, so comparing with `false` misses some.
   */
  @field('client_only') clientOnly!: boolean | null;
  @field('provides_preview') providesPreview!: boolean | null;
  @field('app_id') appId!: string | null;
}
