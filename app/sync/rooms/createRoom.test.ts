/** @jest-environment node */
import { calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { findRecord } from '@/database';
import * as alerts from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { createChannelRequest } from '@/store/actions/createChannel';
import { createDiscussionRequest } from '@/store/actions/createDiscussion';
import { addUser, reset } from '@/store/actions/selectedUsers';

import type { ServerContext } from '../context';

/**
 * Neither mock does anything but record, and their calls show how a creation ended: two
 * navigations for a room that opened, one alert for a failure.
 */
const alert = jest.spyOn(alerts, 'showErrorAlert').mockImplementation(() => {});
const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation(() => {});

let url: string;
let context: ServerContext;

beforeAll(async () => {
  url = await openTestServer();
  context = await logIn(url);
  // The tests begin once the login has brought at least one subscription into the database.
  await until(() => context.database.get('subscriptions').query().fetchCount());
});
beforeEach(() => {
  alert.mockClear();
  navigate.mockClear();
});
afterEach(() => calm(url));

/**
 * `type: true` asks for a private room, hence the 'p' expected below.
 */
const form = {
  name: '露营季',
  users: ['second'],
  type: true,
  readOnly: false,
  broadcast: false,
  encrypted: false,
  isTeam: false,
};
const discussion = { t_name: '先做哪款', reply: '', users: [] };

/** The room that was opened, with what is stored of it by then. */
async function opened() {
  // createRoom goes to the list first and to the room second, so one call alone isn't the end yet.
  await until(() => navigate.mock.calls.length === 2);
  // The way back leads to the list.
  expect(navigate.mock.calls[0]).toEqual(['RoomsListView']);
  const [name, params] = navigate.mock.calls[1] as unknown as [string, { rid: string }];
  expect(name).toBe('RoomView');
  // Read right after the opening, so a room that was stored only later would be missing here.
  const stored = await findRecord(context.database.get('subscriptions'), params.rid);
  return { ...params, stored };
}

const told = async () => {
  // The alert comes 300 ms after the failure, so it has to be waited for.
  await until(() => alert.mock.calls.length);
  expect(navigate).not.toHaveBeenCalled();
  return alert.mock.calls[0];
};

test('a new room is at hand when it opens, and the user may write in it', async () => {
  store.dispatch(createChannelRequest({ ...form, isTeam: true }));
  const { stored, ...room } = await opened();
  expect(room).toMatchObject({ name: '露营季', t: 'p' });
  // The role comes from readNewRoom, which adds it to rooms that aren't direct ones.
  expect(stored).toMatchObject({ t: 'p', open: true, roles: ['owner'] });
  expect(store.getState().createChannel.isFetching).toBe(false);

  // `opened` waits for exactly two calls, so those of the team have to go first.
  navigate.mockClear();
  store.dispatch(createDiscussionRequest({ ...discussion, prid: room.rid }));
  expect(await opened()).toMatchObject({ name: '先做哪款', prid: room.rid });
});

test('a group chat has all who were picked', async () => {
  // The names are taken from the picked users in the store when the request is handled, in the
  // order of picking. The reset at the end keeps them out of later tests.
  for (const name of ['demo', 'second', 'fanghai']) store.dispatch(addUser({ name }));
  store.dispatch(createChannelRequest({ group: true }));
  expect(await opened()).toMatchObject({ t: 'd' });
  expect((await getCalls(url, 'POST im.create')).at(-1)).toEqual({ usernames: 'demo,second,fanghai' });
  store.dispatch(reset());
});

// What is expected is the text of the alert and its title. The last case has neither of the two
// ids that `explain` knows, and gets the general words.
test.each([
  ['a team of the same name', { isTeam: true, name: '晨雾项目组' }, ['同名群名已存在', '创建群']],
  ['a channel of the same name', { name: '读书会' }, ['同名项目组已存在', '创建项目组']],
  ['a name without a letter', { name: '!' }, ['创建失败', '创建项目组']],
])('%s is refused in words', async (_case, fields, expected) => {
  store.dispatch(createChannelRequest({ ...form, ...fields }));
  expect(await told()).toEqual(expected);
  expect(store.getState().createChannel.isFetching).toBe(false);
});

test('whoever has left the form is told what could not be created', async () => {
  // The user is on the form when the request begins and elsewhere from then on. So the alert's
  // title also names the room, which it doesn't for someone still at the form.
  const place = jest
    .spyOn(NavigationService, 'findPlace')
    .mockReturnValueOnce('form')
    .mockReturnValue('list');
  store.dispatch(createChannelRequest({ ...form, name: '读书会' }));
  expect(await told()).toEqual(['同名项目组已存在', '创建项目组: 读书会']);
  place.mockRestore();
});

test('what was called off or answered with nothing is told as a failure', async () => {
  // Calls off the question for a second factor at once, as a user would who closes it.
  AppEventEmitter.on('TWO_FACTOR', ({ cancel }) => cancel());
  // This refusal is what asks for the second factor. The discussion gets a success with an empty
  // body instead, which names no room.
  const body = { success: false, errorType: 'totp-required', details: { method: 'totp' } };
  await disturb(
    url,
    { call: 'POST groups.create', status: 400, body, times: 1 },
    { call: 'POST rooms.createDiscussion', status: 200, body: {} },
  );
  store.dispatch(createChannelRequest({ ...form, name: '秋季' }));
  expect(await told()).toEqual(['创建失败', '创建项目组']);

  // `told` reads the first alert, which would otherwise still be that of the channel.
  alert.mockClear();
  store.dispatch(createDiscussionRequest({ ...discussion, prid: 'r' }));
  expect(await told()).toEqual(['创建项目组出现错误!']);
});
