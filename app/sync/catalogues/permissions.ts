import { Q } from '@nozbe/watermelondb';

import { findRecord } from '@/database';
import { logError } from '@/lib/log';
import { getUserRoles, isGranted } from '@/lib/roles';
import { store } from '@/store';
import * as actions from '@/store/actions/permissions';

import { isCurrent, type ServerContext } from '../context';
import { isOlderThan } from './isOlderThan';
import { byId, findNewestChange, storeRecords } from './storeRecords';

/** The permissions that the screens ask about; the others stay in the database. */
const SUPPORTED_PERMISSIONS = [
  'add-user-to-any-c-room',
  'add-user-to-any-p-room',
  'add-user-to-joined-room',
  'add-team-channel',
  'archive-room',
  'auto-translate',
  'create-invite-links',
  'create-team',
  'delete-c',
  'delete-message',
  'delete-p',
  'delete-team',
  'edit-message',
  'edit-room',
  'edit-team-member',
  'edit-team-channel',
  'force-delete-message',
  'mute-user',
  'pin-message',
  'post-readonly',
  'remove-user',
  'remove-team-channel',
  'set-leader',
  'set-moderator',
  'set-owner',
  'set-react-when-readonly',
  'set-readonly',
  'toggle-room-e2e-encryption',
  'transfer-livechat-guest',
  'unarchive-room',
  'view-broadcast-member-list',
  'view-privileged-setting',
  'view-room-administration',
  'view-statistics',
  'view-user-administration',
  'view-all-teams',
  'view-all-team-channels',
  'convert-team',
];

type Permission = { _id: string; roles: string[]; _updatedAt?: string };
type Changes = { update?: Permission[]; delete?: { _id: string }[]; remove?: { _id: string }[] };

async function fetchChanges(context: ServerContext, isWhole: boolean): Promise<Changes> {
  const { client } = context;
  if (isOlderThan(context, '0.73.0')) {
    const { permissions } = await client.get<{ permissions?: Permission[] }>('permissions.list');
    return { update: permissions };
  }
  const updatedSince = isWhole ? undefined : await findNewestChange(context, 'permissions');
  return client.get<Changes>('permissions.listAll', { updatedSince });
}

/** Loads what has changed since the last time, or all there is. */
export async function getPermissions(context: ServerContext, isWhole = false) {
  const changes = await fetchChanges(context, isWhole);
  // Servers differ in what they call the list of the removed ones.
  const gone = [...byId(changes.delete).keys(), ...byId(changes.remove).keys()];
  const isStored = await storeRecords(context, 'permissions', byId(changes.update), gone, isWhole);
  if (isStored) await setPermissions(context);
}

/** Puts the stored permissions of a server into the store. */
export async function setPermissions(context: ServerContext) {
  const table = context.database.get('permissions');
  const records = await table.query(Q.where('id', Q.oneOf(SUPPORTED_PERMISSIONS))).fetch();
  if (!isCurrent(context)) return;
  const permissions = Object.fromEntries(records.map(({ id, roles }) => [id, roles ?? []]));
  store.dispatch(actions.setPermissions(permissions));
}

/**
 * Whether the user has each of the permissions in a room, given as the lists of roles that the store holds for them.
 * Roles held in the room count for that room only.
 */
export async function hasPermission(
  { database }: ServerContext,
  permissions: (string[] | undefined)[],
  rid: string,
): Promise<boolean[]> {
  try {
    const room = await findRecord(database.get('subscriptions'), rid);
    const { login, share } = store.getState();
    const roles = [...(room?.roles ?? []), ...getUserRoles(login.user, share.user)];
    return permissions.map((permission) => room !== null && isGranted(permission, roles));
  } catch (error) {
    logError(error);
    return permissions.map(() => false);
  }
}
