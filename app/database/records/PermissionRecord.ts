/*
 * Gives rows of `permissions` typed fields: `roles` passes through `readTexts` and may be
 * undefined, while `_updatedAt` may be null.
 */
import { date } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { json } from './fields';
import { readTexts } from './shapes';

export const TABLE_NAME = 'permissions';

/** Which roles hold a permission. */
export class PermissionRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @json('roles', readTexts) roles?: string[];
  @date('_updated_at') _updatedAt!: Date | null;
}
