import { field } from '@nozbe/watermelondb/decorators';

import { OfflineRecord } from '../OfflineRecord';
import { json } from './fields';
import { readTexts } from './shapes';

export const TABLE_NAME = 'users';

/** The user logged in on a server, whose address is the id. The login token is not here but in the encrypted store. */
export class LoggedInUserRecord extends OfflineRecord {
  static readonly table = TABLE_NAME;

  @field('username') username!: string | null;
  @field('name') name!: string | null;
  @field('language') language!: string | null;
  @field('status') status!: string | null;
  @field('statusText') statusText!: string | null;
  @json('roles', readTexts) roles?: string[];
  @field('show_message_in_main_thread') showMessageInMainThread!: boolean | null;
  @field('avatar_etag') avatarETag!: string | null;
  @field('is_from_webview') isFromWebView!: boolean | null;
}
