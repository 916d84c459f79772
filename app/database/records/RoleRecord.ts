import { field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';

export const TABLE_NAME = 'roles';

/** A role; its id is the role's name. */
export class RoleRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('description') description!: string | null;
}
