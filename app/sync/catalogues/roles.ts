/*
 * Keeps a server's roles in the database and in the store, where an id leads to the text shown for
 * it. getRoles compares the full list with the stored ids and refills the store from the database;
 * onRolesChanged then applies single changes to both without loading the list again.
 */
import { findRecord, saveBatch } from '@/database';
import { logError } from '@/lib/log';
import { id, text } from '@/lib/shapes';
import { store } from '@/store';
import * as actions from '@/store/actions/roles';

import { isCurrent, type ServerContext } from '../context';
import { byId, storeRecords } from './storeRecords';

type Role = { _id: string; description?: string };
type RoleChange = Role & { type: string };

/** Makes the stored roles those that the server has now. */
export async function getRoles(context: ServerContext) {
  const { roles } = await context.client.get<{ roles?: Role[] }>('roles.list');
  const told = byId(roles);
  // With an empty list every stored role would count as gone.
  if (!told.size) return;
  const stored = await context.database.get('roles').query().fetchIds();
  const gone = stored.filter((id) => !told.has(id));
  if (await storeRecords(context, 'roles', told, gone)) await setRoles(context);
}

/** Puts the stored roles of a server into the store. */
export async function setRoles(context: ServerContext) {
  const records = await context.database.get('roles').query().fetch();
  if (!isCurrent(context)) return;
  // An empty description falls back to the id as well, which ?? would not do.
  const roles = Object.fromEntries(records.map(({ id, description }) => [id, description || id]));
  store.dispatch(actions.setRoles(roles));
}

/** A role changed on the server while the app is connected. */
export async function onRolesChanged(context: ServerContext, { type, _id, description: told }: RoleChange) {
  if (!id(_id)) return;
  const description = text(told);
  if (type.includes('changed')) {
    // A failed save is only logged, so the store still gets the change.
    await storeRecords(context, 'roles', new Map([[_id, { description }]])).catch(logError);
    if (isCurrent(context)) store.dispatch(actions.updateRoles(_id, description));
  }
  if (type.includes('removed')) {
    const record = await findRecord(context.database.get('roles'), _id);
    // A role that was not stored leaves the store untouched too.
    if (!record) return;
    await saveBatch(context.database, () => [record.prepareDestroyPermanently()]);
    if (isCurrent(context)) store.dispatch(actions.removeRoles(_id));
  }
}
