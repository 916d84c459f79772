/*
 * Turns what a connected server tells by itself into changes of the store and the database.
 * followServer sets one handler for each stream, and these pick what to do by the event's name or,
 * for user records, by whose record it is. The own presence goes straight to the store, that of
 * others through collectPresence, and in both cases notePresence marks the answers still under way
 * as older. subscribeToServer only asks for the streams; the handling of what comes is set up by
 * followServer alone.
 */
import { Q } from '@nozbe/watermelondb';

import { readAccount, readOwnRecord } from '@/client/operations/shapes';
import type { StreamMessage } from '@/client/types';
import { findRecord, saveBatch } from '@/database';
import { logError } from '@/lib/log';
import { list, name, text } from '@/lib/shapes';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { updatePermission } from '@/store/actions/permissions';
import type { User, UserStatus } from '@/store/types';

import { isOlderThan } from '../catalogues/isOlderThan';
import { onRolesChanged } from '../catalogues/roles';
import { isCurrent, type ServerContext } from '../context';
import { renewPicture, storePeople } from '../people/storePeople';
import type { FetchedSetting } from '../settings/catalogue';
import { applySettingChange } from '../settings/serverSettings';
import { collectPresence, notePresence } from './presence';

/**
 * A status can end without a new one in the fields: by a removed record, or by its name in the
 * cleared list.
 */
type UsersMessage = { id: string; msg?: string; fields?: Partial<User>; cleared?: string[] };

/** The server sends a status as its place in this list. */
const STATUS_LIST: UserStatus[] = ['offline', 'online', 'away', 'busy'];

/**
 * Reads the store each time, as the user there may change while the handlers stay.
 */
const isOwn = (id: string) => id === store.getState().login.user.id;

function followUserStatus(
  context: ServerContext,
  [id, , code, statusText]: [string, string, number, unknown?],
) {
  // Code 2 becomes away. A code outside 0 to 3 finds no place in the list and counts as offline.
  const presence = { status: STATUS_LIST[code] ?? 'offline', statusText: name(statusText) };
  // Without this an answer that was asked for earlier could overwrite the newer status.
  notePresence(context, id);
  // The own status shows at once. Those of others are gathered and may wait up to a second.
  if (isOwn(id)) store.dispatch(setUser(presence));
  else collectPresence(context, id, presence);
}

async function followAvatar(
  { database }: ServerContext,
  { username, etag }: { username?: string; etag: string },
) {
  // A room's new picture is told here too, and comes with the room.
  if (!username) return;
  // The row is found by name, as no id is told. Somebody who isn't stored gets no row just for a
  // picture.
  const [user] = await database.get('users').query(Q.where('username', username)).fetch();
  if (!user) return;
  await saveBatch(database, () => [user.prepareUpdate((row) => void (row.avatarETag = etag))]);
}

async function followPermission(
  context: ServerContext,
  { _id, roles: told }: { _id: string; roles: unknown },
) {
  const roles = list(text)(told);
  const record = await findRecord(context.database.get('permissions'), _id);
  // Roles that can't be read leave the former ones in place, and a permission without a record
  // reaches neither the database nor the store.
  if (!record || !roles) return;
  await saveBatch(context.database, () => [record.prepareUpdate((row) => void (row.roles = roles))]);
  // Another server may have become the current one during the write. The roles belong in this
  // context's database all the same, but not in the store.
  if (isCurrent(context)) store.dispatch(updatePermission(_id, roles));
}

async function followName(context: ServerContext, told: unknown) {
  const user = readAccount(told);
  // The account is spread last, so its fields win over those of renewPicture.
  if (user) await storePeople(context, [{ ...renewPicture(), ...user }]);
}

/**
 * An event that matches no name is passed over. The promises are returned so that the handler in
 * followServer can await them and log a failure.
 */
function followLogged(context: ServerContext, event: string, args: unknown[]) {
  if (event.includes('user-status'))
    return followUserStatus(context, args[0] as [string, string, number, unknown?]);
  if (event.includes('updateAvatar'))
    return followAvatar(context, args[0] as { username?: string; etag: string });
  if (event.includes('permissions-changed')) {
    // The permission is the second argument, while the other events here carry theirs in the
    // first.
    return followPermission(context, args[1] as { _id: string; roles: unknown });
  }
  if (event.includes('Users:NameChanged')) return followName(context, args[0]);
}

/** A user's own record, or that of someone whose presence the server tells. */
function followUser(context: ServerContext, { id, msg, fields: told, cleared }: UsersMessage) {
  const fields = readOwnRecord(told);
  // Being gone outweighs any status the fields still hold.
  const isGone = msg === 'removed' || !!cleared?.includes('status');
  const status = isGone ? 'offline' : fields?.status;
  if (status) notePresence(context, id);
  if (!isOwn(id)) {
    // The status comes last so that an offline worked out above replaces the one in the fields. A
    // message with neither fields nor status changes nothing.
    if (status) collectPresence(context, id, { status });
  } else if (fields || status) store.dispatch(setUser({ ...fields, ...(status && { status }) }));
}

/** Keeps the store and the database in step with what the server tells everyone who is connected. */
export function followServer(context: ServerContext) {
  // One message that can't be read must not keep the next ones out.
  const follow = <Message>(stream: string, handle: (message: Message) => unknown) =>
    context.client.onStreamData(stream, async (message) => {
      // Checked for each message, since the current context can change while the listener stays.
      if (!isCurrent(context)) return;
      try {
        // Without the await, a rejection from an asynchronous handler would slip past the catch.
        await handle(message as Message);
      } catch (error) {
        logError(error);
      }
    });

  follow('users', (message: UsersMessage) => followUser(context, message));
  follow('stream-notify-logged', ({ fields }: StreamMessage) =>
    followLogged(context, fields?.eventName ?? '', fields?.args ?? []),
  );
  follow('stream-roles', ({ fields }: StreamMessage) =>
    onRolesChanged(context, fields?.args?.[0] as Parameters<typeof onRolesChanged>[1]),
  );
  follow('stream-notify-all', ({ fields }: StreamMessage) => {
    if (!fields?.eventName?.includes('public-settings-changed')) return;
    return applySettingChange(context, fields.args?.[1] as FetchedSetting);
  });
}

/** Asks for all that is followed. The server tells it to those who are logged in. */
export async function subscribeToServer(context: ServerContext) {
  const { client } = context;
  const isOld = isOlderThan(context, '1.1.0');
  // All are asked for together, and the first refusal rejects the whole. Servers older than 1.1.0
  // get activeUsers in place of user-status; the other subscriptions are the same for both.
  await Promise.all([
    client.subscribe('stream-notify-all', 'public-settings-changed'),
    client.subscribe('stream-notify-logged', 'permissions-changed'),
    client.subscribe('stream-roles', 'roles'),
    isOld ? client.subscribe('activeUsers') : client.subscribe('stream-notify-logged', 'user-status'),
    client.subscribe('stream-notify-logged', 'updateAvatar'),
    client.subscribe('stream-notify-logged', 'Users:NameChanged'),
  ]);
}
