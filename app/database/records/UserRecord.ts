import { field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { chosenName } from './fields';

export const TABLE_NAME = 'users';

/** Name and picture of someone seen on the server; its id is the user's. */
export class UserRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('_id') _id!: string;
  @chosenName('name') name!: string | null;
  @field('username') username!: string;
  @field('avatar_etag') avatarETag!: string | null;
}
