/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { store } from '@/store';

import { getCustomEmojis } from './customEmojis';
import { getPermissions, hasPermission } from './permissions';

const state = () => store.getState();

test('a login loads the catalogues, and changes reach them', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  // The test polls for one known entry of each catalogue, since it has no promise of their loading
  // to await.
  await until(() => state().permissions['edit-room'] && state().customEmojis.roger && state().roles.owner);
  // Slash commands go to the database only, so they are counted there.
  await until(async () => (await context.database.get('slash_commands').query().fetchCount()) > 3);
  expect(state().roles).toMatchObject({ owner: '所有者', user: 'user' });
  // "roger" is an alias: the store holds the emoji under it too, but with the real name, shoudao.
  expect(state().customEmojis.roger).toEqual({ name: 'shoudao', extension: 'svg' });
  // Stored like the others, but no screen asks for it.
  expect(state().permissions['create-c']).toBeUndefined();
  expect(await context.database.get('permissions').find('create-c')).toBeTruthy();

  const change = { permissions: [{ _id: 'edit-room', roles: ['leader'] }] };
  // A change made before the server has the subscription would not be told to this client.
  await until(async () => (await getCalls(url, 'sub stream-roles')).length);
  await act(url, 'admin', 'POST permissions.update', change);
  await act(url, 'admin', 'POST roles.update', { roleId: 'owner', description: '' });
  await act(url, 'admin', 'POST roles.delete', { roleId: 'leader' });
  await until(() => state().permissions['edit-room']?.includes('leader') && !state().roles.leader);
  expect(state().roles.owner).toBe('owner');
  expect(await context.database.get('roles').query().fetchIds()).not.toContain('leader');

  // The role is held in this room alone, so it can grant edit-room here and nowhere else.
  const room = prepareCreate(context.database.get('subscriptions'), 'led', (row) => {
    row.roles = ['leader'];
  });
  await saveBatch(context.database, () => [room]);
  // The undefined entry is a permission that the store doesn't hold; it is denied, and the answers
  // keep the order of the questions.
  const asked = [state().permissions['edit-room'], undefined];
  expect(await hasPermission(context, asked, 'led')).toEqual([true, false]);
  // Without a stored subscription hasPermission denies everything, whatever roles the user has
  // elsewhere.
  expect(await hasPermission(context, asked, 'unknown')).toEqual([false, false]);
});

test.each(['delete', 'remove'])('permissions that the server lists under "%s" go', async (name) => {
  const url = await openTestServer();
  const context = await logIn(url);
  await until(() => state().permissions['pin-message']);
  const body = { success: true, update: [], [name]: [{ _id: 'pin-message' }] };
  await disturb(url, { call: 'GET permissions.listAll', body });
  await getPermissions(context);
  expect(state().permissions['pin-message']).toBeUndefined();
  // An answer to a request for changes leaves alone what it doesn't mention, so edit-room survives
  // an empty update list.
  expect(state().permissions['edit-room']).toBeDefined();
  const [first, ...later] = await getCalls(url, 'GET permissions.listAll');
  // The first request meets an empty database and so carries no date; later ones carry that of the
  // newest stored record, with milliseconds.
  expect(first).toEqual({});
  expect(later[0]?.updatedSince).toMatch(/^\d{4}-.*\.\d{3}Z$/);
});

test('an answer that comes after the server was left is dropped', async () => {
  const [first, second] = [await openTestServer(), await openTestServer()];
  const context = await logIn(first);
  await until(() => state().permissions['edit-room'] && state().customEmojis.roger);
  // Long enough to keep both answers back until the second login is done.
  const late = { delay: 60_000, status: 200 };
  const permission = { _id: 'late', roles: [], _updatedAt: '2021-03-04T05:06:07.000Z' };
  const emoji = { ...permission, name: 'late', extension: 'svg' };
  await disturb(
    first,
    { call: 'GET permissions.listAll', body: { success: true, update: [permission] }, ...late },
    { call: 'GET emoji-custom.list', body: { success: true, emojis: { update: [emoji] } }, ...late },
  );
  // Started while the first server is current, and awaited only after it was left. Either may fail
  // by then, which is no matter here: only what got stored counts.
  const answers = Promise.allSettled([getPermissions(context), getCustomEmojis(context)]);
  await logIn(second, 'second');
  await calm(first);
  await answers;
  expect(state().customEmojis.late).toBeUndefined();
  // The late record may neither be saved for the server it came from nor end up with the next one.
  for (const url of [first, second]) {
    expect(await getDatabase(url).get('permissions').query().fetchIds()).not.toContain('late');
  }
});
