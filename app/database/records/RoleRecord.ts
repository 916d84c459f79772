import { Model } from '@nozbe/watermelondb';
import { field } from '@nozbe/watermelondb/decorators';

export const TABLE_NAME = 'roles';

/** A role; its id is the role's name. */
export class RoleRecord extends Model {
  static readonly table = TABLE_NAME;

  @field('description') description!: string | null;
}
