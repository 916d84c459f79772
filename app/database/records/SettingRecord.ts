import { date, field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { json } from './fields';

export const TABLE_NAME = 'settings';

/** A setting of the server, in the one field that fits its kind. */
export class SettingRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('value_as_string') valueAsString!: string | null;
  @field('value_as_boolean') valueAsBoolean!: boolean | null;
  @field('value_as_number') valueAsNumber!: number | null;
  @json('value_as_array') valueAsArray?: unknown[];
  @date('_updated_at') _updatedAt!: Date | null;
}
