import { date, field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';

export const TABLE_NAME = 'servers';

/** A server that the app knows; its id is the server's address. */
export class ServerRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('name') name!: string | null;
  @field('icon_url') iconURL!: string | null;
  @field('use_real_name') useRealName!: boolean | null;
  @field('file_upload_media_type_white_list') FileUpload_MediaTypeWhiteList!: string | null;
  @field('file_upload_max_file_size') FileUpload_MaxFileSize!: number | null;
  /** When the last completed load of the rooms began; null when everything has to be loaded. */
  @date('rooms_updated_at') roomsUpdatedAt!: Date | null;
  @field('version') version!: string | null;
  @date('last_local_authenticated_session') lastLocalAuthenticatedSession!: Date | null;
  /** The user has been away for too long, and not passed the lock since. No clock that is set back takes that away. */
  @field('lock_due') lockDue!: boolean | null;
  @field('auto_lock') autoLock!: boolean | null;
  /** In seconds. */
  @field('auto_lock_time') autoLockTime!: number | null;
  @field('biometry') biometry!: boolean | null;
  @field('unique_id') uniqueID!: string | null;
  @field('e2e_enable') E2E_Enable!: boolean | null;
}
