/** @jest-environment node */
import {
  act,
  changeSettings,
  disturb,
  getCalls,
  logIn,
  openTestServer,
  takeCalls,
  turn,
  until,
} from '../testSession';

import { findRecord } from '@/database';
import { store } from '@/store';
import { APP_STATE } from '@/store/actionTypes';

import type { ServerContext } from '../context';
import { TIMINGS } from '../rooms/roomsWatcher';

TIMINGS.pause = 1000;

/** Longer than all that a connection starts. */
const CALM = 2000;

/**
 * The listener is in place before the cut, so a quick close is not missed. The login is not
 * awaited: callers wait for what it brings, and a refusal must not fail the test by itself.
 */
async function reconnect(url: string, { client }: ServerContext) {
  const isCut = new Promise((resolve) => client.onStreamData('close', resolve));
  await turn(url, 'close');
  await isCut;
  // Saves waiting for the connection to open by itself.
  client.login({ resume: store.getState().login.user.token }).catch(() => {});
}

/**
 * Each name is also the value written in its round, so no round can pass on what an earlier one
 * left behind.
 */
const BROKEN = {
  'a fault of the server': { status: 500, body: { error: 'Internal server error' } },
  'too many requests': { status: 429 },
  'a page of somebody else': { status: 200, body: '<html>' },
};

test('all that changed while away comes by itself, whatever each call is answered first', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const { user } = store.getState().login;
  const { room } = await act<{ room: { _id: string } }>(url, 'second', 'POST im.create', {
    username: 'demo',
  });
  // Once the login has gone quiet, its calls are taken and dropped, so that the second takeCalls
  // returns what the reconnect asked for.
  await new Promise((resolve) => setTimeout(resolve, CALM));
  await takeCalls(url);
  await reconnect(url, context);
  await new Promise((resolve) => setTimeout(resolve, CALM));
  // The login itself must not be refused: catchUp needs a session that works, and without one none
  // of the other calls would be made.
  const calls = (await takeCalls(url)).filter((call) => !call.endsWith(' login'));

  for (const [value, answer] of Object.entries(BROKEN)) {
    // A socket brings no pages.
    const fail = (call: string) =>
      /^(sub|method) /.test(call) ? { call, status: 500 } : { call, ...answer };
    await disturb(url, ...calls.map(fail));
    await reconnect(url, context);
    // Nobody hears of it live: what would tell is refused as well.
    await changeSettings(url, { Site_Name: value });
    await act(url, 'admin', 'POST permissions.update', {
      permissions: [{ _id: 'edit-room', roles: [value] }],
    });
    await act(url, 'admin', 'POST roles.update', { roleId: 'owner', description: value });
    await act(url, 'demo', 'POST users.setStatus', { status: 'busy', message: value });
    await act(url, 'second', 'POST chat.sendMessage', { message: { rid: room._id, msg: value } });
    // Four of the values land in the store, the last message in the database, which is why that
    // check is asynchronous.
    const has = {
      settings: () => store.getState().settings.Site_Name === value,
      permissions: () => store.getState().permissions['edit-room']?.includes(value),
      roles: () => store.getState().roles.owner === value,
      presence: () => store.getState().activeUsers[user.id!]?.statusText === value,
      rooms: async () => {
        const stored = await findRecord(context.database.get('subscriptions'), room._id);
        return stored?.lastMessage?.msg === value;
      },
    };
    for (const check of Object.values(has)) await until(check);
  }
});

test('whoever is out of sight stays away after the line was cut', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const { id } = store.getState().login.user;
  // Asked as another user, so this is what the server tells others, not what the app believes of
  // itself.
  const readStatus = async () => {
    const { users } = await act<{ users: { status: string }[] }>(url, 'second', 'GET users.presence', {
      ids: id,
    });
    return users[0]?.status;
  };
  try {
    store.dispatch({ type: APP_STATE.BACKGROUND });
    await until(async () => (await readStatus()) === 'away');
    await reconnect(url, context);
    // One call comes from going to the background, the other from catchUp on the new connection.
    // The status alone would prove little, since it may still be the one set before the cut.
    await until(async () => (await getCalls(url, 'method UserPresence:away')).length === 2);
    await until(async () => (await readStatus()) === 'away');
  } finally {
    // Needed even after a failure, or the store would stay in the background.
    store.dispatch({ type: APP_STATE.FOREGROUND });
  }
  await until(async () => (await readStatus()) === 'online');
});
