import { date, field, readonly } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';

export const TABLE_NAME = 'servers_history';

/** An address that was entered to log in. */
export class ServerHistoryRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('url') url!: string;
  @field('username') username!: string | null;
  /** Set with every change. */
  @readonly @date('updated_at') updatedAt!: Date;
}
