import type { ServerRecord } from '@/database';

import { DEFAULT_AUTO_LOCK } from '../screenLock/constants';
import type { FetchedSetting } from './catalogue';

type Row = Pick<ServerRecord, 'autoLock' | 'autoLockTime'>;

/** What the record of a server keeps of its settings, so that it is known without the server's own database. */
export function serverRecordChanges(server: string, row: Row, settings: FetchedSetting[]) {
  const values = new Map(settings.map(({ _id, value }) => [_id, value]));
  const changes: Partial<Record<keyof ServerRecord, unknown>> = {};
  const copy = (id: string, field: keyof ServerRecord) => {
    if (values.has(id)) changes[field] = values.get(id);
  };
  copy('Site_Name', 'name');
  copy('UI_Use_Real_Name', 'useRealName');
  copy('FileUpload_MediaTypeWhiteList', 'FileUpload_MediaTypeWhiteList');
  copy('FileUpload_MaxFileSize', 'FileUpload_MaxFileSize');
  copy('uniqueID', 'uniqueID');
  copy('E2E_Enable', 'E2E_Enable');

  // The server may demand the screen lock, but not take away the user's own.
  const forced = values.get('Force_Screen_Lock') === true;
  if (values.has('Force_Screen_Lock')) changes.autoLock = row.autoLock || forced;
  const after = values.get('Force_Screen_Lock_After');
  if (after === 0 && !row.autoLockTime) changes.autoLockTime = DEFAULT_AUTO_LOCK;
  if (typeof after === 'number' && after > 0 && forced) changes.autoLockTime = after;

  const icon = values.get('Assets_favicon_512') as { url?: string; defaultUrl?: string } | undefined;
  const path = icon?.url || icon?.defaultUrl;
  if (path) changes.iconURL = `${server}/${path}`;
  return changes;
}
