import { Q } from '@nozbe/watermelondb';

import { DatabaseManager } from '@/database';

import { hasLogin } from '../session/storedSession';
import { removePasscode } from './passcode';

/**
 * The passcode goes with the login of whoever chose it: the next one could neither open nor change it. It stays while it locks
 * another server on which somebody is logged in, since there anybody could choose a new one.
 */
export async function forgetPasscode(server: string): Promise<void> {
  const isLockedElsewhere = [Q.where('auto_lock', true), Q.where('id', Q.notEq(server))];
  const servers = await DatabaseManager.servers.get('servers').query(isLockedElsewhere).fetchIds();
  for (const id of servers) if (await hasLogin(id)) return;
  await removePasscode();
}
