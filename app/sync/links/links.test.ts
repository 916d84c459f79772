/** @jest-environment node */
import {
  act,
  changeSettings,
  disturb,
  getCalls,
  logIn,
  logOutEverywhere,
  openTestServer,
  until,
} from '../testSession';

import { AppEventEmitter } from '@/lib/appEvents';
import { NavigationService } from '@/navigation/NavigationService';
import * as alert from '@/platform/alert';
import * as buildSettings from '@/platform/buildSettings';
import { store } from '@/store';
import { ROOT_INSIDE, ROOT_LOADING, ROOT_SET_USERNAME } from '@/store/actions/app';
import { deepLinkingOpen } from '@/store/actions/deepLinking';
import { logout, registerRequest } from '@/store/actions/login';
import { selectServerRequest, serverRequest } from '@/store/actions/server';

import { getContext, type ServerContext } from '../context';
import { findServerRecord, readUserId } from '../session/storedSession';
import { canOpenRoom } from './canOpenRoom';
import { parseDeepLink } from './parseDeepLink';
import { onNotification } from './pushNotifications';

// The tests recognise a call by the navigation to `JitsiMeetView`, so the conference module itself
// can be empty.
jest.mock('@/platform/conference', () => ({ conference: {} }));

const hostOf = (url: string) => new URL(url).host;
/**
 * Navigation has no effect here; where the app would have gone is read from the recorded calls.
 */
const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
jest.spyOn(NavigationService, 'isMounted').mockReturnValue(true);
/**
 * No dialog appears. The tests answer one by calling `onPress` of a button from the recorded
 * arguments.
 */
const showAlert = jest.spyOn(alert, 'showAlert').mockReturnValue(0);

let first: string;
let second: string;

/**
 * The parameters of the latest navigation to a room, or undefined while there is none, so it can
 * serve as a condition for `until`.
 */
const openedRoom = () => navigate.mock.calls.findLast(([name]) => name === 'RoomView')?.[1];

async function findRoom({ database }: ServerContext, title: string) {
  const find = async () =>
    (await database.get('subscriptions').query().fetch()).find(
      ({ fname, name }) => (fname || name) === title,
    );
  // The subscriptions may reach the database only some time after the login.
  await until(find);
  return (await find())!;
}

/**
 * Answers the path of an invitation link, in the form that `handleOpen` knows by its prefix.
 */
const invite = async (url: string, rid: string, maxUses: number) => {
  const { _id } = await act<{ _id: string }>(url, 'admin', 'POST findOrCreateInvite', {
    rid,
    days: 1,
    maxUses,
  });
  return `invite/${_id}`;
};

beforeAll(async () => {
  first = await openTestServer();
  second = await openTestServer();
  // As the screen for new servers does.
  AppEventEmitter.on('NewServer', ({ server }) => store.dispatch(serverRequest(server)));
});

// Clears the recorded calls but keeps the mocked implementations, so the spies set up above work
// in every test.
beforeEach(() => jest.clearAllMocks());

/**
 * Logs in past the app, which gives a valid token while the app itself has no session on that
 * server.
 */
async function issueToken(url: string): Promise<string> {
  const reply = await fetch(`${url}/api/v1/login`, {
    method: 'POST',
    body: JSON.stringify({ user: 'second', password: 'halvora-demo' }),
  });
  return (await reply.json()).data.authToken;
}

it("asks whoever has a server's login screens open whether to log in with a link's token", async () => {
  const own = await openTestServer();
  // As the operator's server, `own` is one to which the login screens lead by themselves, so
  // `isNext` can answer true. `addServer` must then ask at once: the server is connected already,
  // and no further `SELECT_SUCCESS` is due.
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', own);
  store.dispatch(selectServerRequest(own));
  await until(() => getContext()?.server === own && store.getState().server.connected);
  store.dispatch(deepLinkingOpen({ host: hostOf(own), token: await issueToken(own) }));
  await until(() => showAlert.mock.calls.length);
  operator.restore();
});

it('opens the room of a notification on the server that sent it, and that server only', async () => {
  const { rid } = await findRoom(await logIn(second), '福建门店联络群');
  // Logging in on `first` last makes it the current server, so the notification has to switch back
  // to `second`.
  await logIn(first);

  const payload = { host: hostOf(second), rid, type: 'p', name: 'x', messageId: 'm1' };
  expect(onNotification({ ejson: JSON.stringify(payload) })).toBe(true);
  // The room is shown only after its server has been entered, so the context and the root need no
  // waiting of their own.
  await until(openedRoom);
  expect(openedRoom()).toMatchObject({ rid, jumpToMessageId: 'm1' });
  expect(getContext()?.server).toBe(second);
  expect(store.getState().app.root).toBe(ROOT_INSIDE);
});

it('opens the room of a notification for whoever logs in while its server is looked at', async () => {
  const own = await openTestServer();
  const { rid } = await findRoom(await logIn(own), '福建门店联络群');
  await logOutEverywhere();
  store.dispatch(selectServerRequest(own));
  await until(() => getContext()?.server === own && store.getState().server.connected);
  // Keeps the link waiting in `reachServer` while the user logs in. The first `isLoggedIn` thus
  // answers false and the second one true. The 1500 ms stay below the 5000 of `ANSWER_LIMIT`, so
  // the server still counts as reached.
  await disturb(own, { call: 'GET /api/info', delay: 1500 });
  store.dispatch(deepLinkingOpen({ host: hostOf(own), rid }));
  await logIn(own);
  await until(openedRoom);
  expect(openedRoom()).toMatchObject({ rid });
  expect(store.getState()).toMatchObject({ app: { root: ROOT_INSIDE }, login: { isAuthenticated: true } });
});

it('finds a server under the address that somebody typed', async () => {
  // The session is stored under the spelling `LocalHost`, while `hostOf` gives lower case, as
  // `URL` does with host names. Only the comparison of plain addresses in `findKnown` brings the
  // two together.
  const typed = (await openTestServer()).replace('localhost', 'LocalHost');
  const { rid } = await findRoom(await logIn(typed), '福建门店联络群');
  await logIn(first);
  store.dispatch(deepLinkingOpen({ host: hostOf(typed), rid }));
  await until(openedRoom);
  expect(getContext()?.server).toBe(typed);
});

it('joins the call of a pressed notification, but asks when nothing proves that there is one', async () => {
  const other = await openTestServer();
  await logIn(second);
  const context = await logIn(first);
  const { rid } = await findRoom(context, '福建门店联络群');
  const { rid: elsewhere } = await findRoom(context, '公司公告');
  const calls = () => navigate.mock.calls.filter(([name]) => name === 'JitsiMeetView');
  // Without a message id, `JSON.stringify` leaves the key out, so the notification arrives with no
  // message to prove its call.
  const press = (messageId?: string, room = rid) => {
    const payload = { host: hostOf(first), rid: room, type: 'c', name: 'x', messageId };
    onNotification({ ejson: JSON.stringify({ ...payload, messageType: 'jitsi_call_started' }) });
  };
  // Starts a call as another user, which leaves a `jitsi_call_started` message in the room's
  // history. Its id is what a genuine notification carries.
  await act(first, 'admin', 'POST video-conference/jitsi.update-timeout', { roomId: rid });
  const { messages } = await act<{ messages: { _id: string; t?: string }[] }>(
    first,
    'demo',
    'GET channels.history',
    { roomId: rid },
  );
  const begun = messages.find(({ t }) => t === 'jitsi_call_started')!._id;
  const written = messages.find(({ t }) => !t)!._id;
  press(begun);
  await until(() => calls().length);
  expect(showAlert).not.toHaveBeenCalled();

  // Three claims that prove nothing: no message at all, an ordinary message, and a real call
  // message named together with another room. Each must end in a question instead of a call.
  for (const claim of [() => press(), () => press(written), () => press(begun, elsewhere)]) {
    showAlert.mockClear();
    navigate.mockClear();
    claim();
    await until(() => showAlert.mock.calls.length);
    expect(calls()).toEqual([]);
  }

  // Whatever a link says of itself.
  const link = parseDeepLink(`zentrel://room?host=${hostOf(first)}&rid=${rid}&isCall=1&isNotification=true`)!;
  const follow = async (answer: 'cancel' | 'destructive') => {
    showAlert.mockClear();
    navigate.mockClear();
    // Dispatched without the second argument, which alone makes a link count as a notification.
    // The `isNotification` in its address therefore doesn't spare the user the question.
    store.dispatch(deepLinkingOpen(link));
    await until(() => showAlert.mock.calls.length);
    const [{ message, buttons }] = showAlert.mock.calls[0]!;
    expect(message).toContain('福建门店联络群');
    // Hands back the answer instead of giving it, so that a test can let something else happen
    // while the question is open.
    return () => buttons!.find(({ style }) => style === answer)!.onPress!();
  };
  const settle = () => new Promise((resolve) => setTimeout(resolve, 200));
  (await follow('cancel'))();
  await settle();
  expect(calls()).toEqual([]);
  (await follow('destructive'))();
  await until(() => calls().length);

  // The question was asked on `first`, but the login on `other` comes before the answer. Consent
  // given then must not start a call on a server that is no longer current.
  const answerLate = await follow('destructive');
  await logIn(other);
  answerLate();
  await settle();
  expect(calls()).toEqual([]);
});

it('starts no call that is over by now, and ends none without asking', async () => {
  const context = await logIn(first);
  const { rid } = await findRoom(context, '公司公告');
  await act(first, 'admin', 'POST video-conference/jitsi.update-timeout', { roomId: rid });
  // One message is enough, as the call just started has left the latest one.
  const query = { roomId: rid, count: 1 };
  const { messages } = await act<{ messages: { _id: string }[] }>(
    first,
    'demo',
    'GET channels.history',
    query,
  );
  const press = () => {
    const payload = { host: hostOf(first), rid, type: 'c', name: 'x', messageId: messages[0]!._id };
    onNotification({ ejson: JSON.stringify({ ...payload, messageType: 'jitsi_call_started' }) });
  };
  // The timeout lies a minute in the past, so the server now reports the call as over. The message
  // still proves that there was one, which leads `navigateToRoom` to `tellEnd` and not to
  // `offerCall`.
  const room = { _id: rid, t: 'c', jitsiTimeout: new Date(Date.now() - 60_000).toISOString() };
  await disturb(first, { call: 'GET rooms.info', body: { success: true, room } });
  press();
  await until(() => showAlert.mock.calls.length);
  expect(showAlert.mock.calls[0]![0].message).toBe('通话已结束!');
  // The room opens all the same, since `showRoom` runs before the call is looked at.
  expect(openedRoom()).toMatchObject({ rid });
  expect(navigate).not.toHaveBeenCalledWith('JitsiMeetView', expect.anything());

  const { navigationRef } = NavigationService;
  // Pretends that a call in another room is on the screen. `handleOpen` then has `leaveCall` ask
  // first, and nothing may be navigated to before the answer.
  const screen = { key: 'call', name: 'JitsiMeetView', params: { rid: 'elsewhere' } };
  const isReady = jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  const getCurrentRoute = jest.spyOn(navigationRef, 'getCurrentRoute').mockReturnValue(screen as never);
  jest.clearAllMocks();
  press();
  await until(() => showAlert.mock.calls.length);
  expect(navigate).not.toHaveBeenCalled();
  // Restored before the answer, so that the call's screen no longer counts as the current one when
  // the link goes on.
  isReady.mockRestore();
  getCurrentRoute.mockRestore();
  showAlert.mock.calls[0]![0].buttons!.find(({ style }) => style === 'destructive')!.onPress!();
  await until(openedRoom);
});

it("follows a conference's link to the operator's server, whatever ids others take", async () => {
  const own = await openTestServer();
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', own);
  const { rid } = await findRoom(await logIn(own), '福建门店联络群');
  const { uniqueID, Jitsi_URL_Room_Prefix } = store.getState().settings;
  // Stored before it and after it.
  for (const other of [second, await openTestServer()]) {
    // `findCallServer` looks for each stored id anywhere in the path, and one as short as `e` is
    // easily contained in it. Several servers can thus match, and the operator's must win.
    await changeSettings(other, { uniqueID: 'e' });
    await logIn(other);
    // The id is looked up in the stored records, so the link may follow only once it has been
    // written there.
    await until(async () => (await findServerRecord(other))?.uniqueID === 'e');
  }
  // Without a host, the id in the path is all that tells the server.
  store.dispatch(deepLinkingOpen({ path: `${Jitsi_URL_Room_Prefix}${uniqueID}${rid}`, isCall: true }));
  await until(() => getContext()?.server === own && showAlert.mock.calls.length);
  operator.restore();
});

// From no data at all, through JSON that can't be parsed or is null, to a payload with a host but
// no room.
it.each([undefined, {}, { ejson: '{' }, { ejson: 'null' }, { ejson: '{"host":"a","type":"d"}' }])(
  'lets a broken notification lead nowhere: %j',
  (data) => expect(onNotification(data)).toBe(false),
);

it('resolves what the user has no room for yet', async () => {
  const context = await logIn(first);
  const { rid } = await findRoom(context, '福建门店联络群');
  // The id alone is enough, as the subscription is stored; without a path the server would not be
  // asked.
  await expect(canOpenRoom(context, { rid })).resolves.toMatchObject({ rid, t: 'c' });
  // There is no id to look up, so `askServer` creates the conversation, and the name is filled in
  // from the path if the answer has none.
  await expect(canOpenRoom(context, { path: 'direct/admin' })).resolves.toMatchObject({
    t: 'd',
    name: 'admin',
  });
  // Given an id, `askServer` answers nothing but that id, so the rest comes from the path:
  // `channels/x` gives the name `x` and the type `l`.
  await expect(canOpenRoom(context, { path: 'channels/x', rid: 'l1' })).resolves.toMatchObject({
    rid: 'l1',
    t: 'l',
  });
  // Unknown names fail on the server and end in the catch, `elsewhere` is no kind that `askServer`
  // knows, and without a path it isn't called at all.
  for (const path of ['channel/nowhere', 'group/nowhere', 'direct/nobody', 'elsewhere/x', undefined]) {
    await expect(canOpenRoom(context, { path })).resolves.toBeUndefined();
  }
  const { uniqueID, Jitsi_URL_Room_Prefix } = store.getState().settings;
  // Prefix, server id and query must all go before the rest can match a stored room id.
  const call = { path: `${Jitsi_URL_Room_Prefix}${uniqueID}${rid}?jwt=a`, isCall: true };
  await expect(canOpenRoom(context, call)).resolves.toMatchObject({ rid });
});

it('leaves the app as it was when a link leads to no server', async () => {
  await logIn(first);
  const before = store.getState().app;
  // At `localhost:1` no server answers, while the space in `a b` and the `@` in `user@localhost:1`
  // already fail the `ADDRESS` pattern.
  for (const host of ['localhost:1', 'a b', 'user@localhost:1', '']) {
    store.dispatch(deepLinkingOpen({ host, path: 'channel/x' }));
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  // Compares by identity, so even an equal but newly built state would show that something had
  // touched the app.
  expect(store.getState().app).toBe(before);
  expect(getContext()?.server).toBe(first);
});

it('keeps an invitation for the login on its own server', async () => {
  const third = await openTestServer();
  const { group } = await act<{ group: { _id: string } }>(third, 'admin', 'POST groups.create', {
    name: 'secret',
  });
  // Good for one use, so a second attempt to redeem it can't go unnoticed.
  const path = await invite(third, group._id, 1);
  await logIn(first);

  store.dispatch(deepLinkingOpen({ host: hostOf(third), path }));
  await until(() => getContext()?.server === third && store.getState().server.connected);
  // The former server is remembered, which shows that the link is adding a server and not just
  // switching.
  expect(store.getState().server.previousServer).toBe(first);

  // Back on the former server, nothing of the invitation is carried out.
  store.dispatch(selectServerRequest(first));
  // Waits for the login and the inside screens, because a login is what sets off a kept
  // invitation.
  await until(() => getContext()?.server === first && store.getState().login.isAuthenticated);
  await until(() => store.getState().app.root === ROOT_INSIDE);
  expect(showAlert).not.toHaveBeenCalled();

  await logIn(third);
  await until(openedRoom);
  expect(openedRoom()).toMatchObject({ rid: group._id, t: 'p' });
  // Redeemed once, by the login on its own server and not by the one on `first`.
  expect(await getCalls(third, 'POST useInviteToken')).toHaveLength(1);

  // Now the user is logged in there, so the link goes straight to `inviteLinksRequest`, and the
  // used-up invitation is refused.
  store.dispatch(deepLinkingOpen({ host: hostOf(third), path }));
  await until(() => showAlert.mock.calls.length);
  expect(showAlert.mock.calls[0]![0].message).toBe('无效或过期的邀请 token');
});

it("logs in with a link's own token only when the user agrees", async () => {
  const other = await openTestServer();
  const token = await issueToken(other);
  const follow = async (answer: 'cancel' | 'destructive') => {
    // Each round starts from a login on `first`, so the link has to lead to another server both
    // times.
    await logIn(first);
    showAlert.mockClear();
    store.dispatch(deepLinkingOpen({ host: hostOf(other), path: 'channel/general', token }));
    await until(() => showAlert.mock.calls.length);
    showAlert.mock.calls[0]![0].buttons!.find(({ style }) => style === answer)!.onPress!();
  };

  await follow('cancel');
  await new Promise((resolve) => setTimeout(resolve, 200));
  // After a refusal no session may be stored for the server.
  expect(await readUserId(other)).toBeNull();

  await follow('destructive');
  await until(() => readUserId(other));
  await until(openedRoom);
  // The token was issued to `second`, so this name shows that the login came from it.
  expect(store.getState().login.user.username).toBe('second');
});

it('opens the room of a link that was to log in for nobody who gets in by another way', async () => {
  const other = await openTestServer();
  await logIn(first);
  showAlert.mockClear();
  // The server refuses this token, which ends the race in `addServer` by `LOGIN.FAILURE`. The link
  // is finished then, and the ordinary login that follows must not open its room.
  store.dispatch(deepLinkingOpen({ host: hostOf(other), path: 'channel/general', token: 'expired' }));
  await until(() => showAlert.mock.calls.length);
  showAlert.mock.calls[0]![0].buttons!.find(({ style }) => style === 'destructive')!.onPress!();
  await until(() => store.getState().login.failure);
  await logIn(other);
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(openedRoom()).toBeUndefined();
});

it('leads nobody away who is choosing a name', async () => {
  const own = await openTestServer();
  const operator = jest.replaceProperty(buildSettings, 'BASE_API_URL', own);
  store.dispatch(selectServerRequest(own));
  await until(() => getContext()?.server === own && store.getState().server.connected);
  store.dispatch(registerRequest('carrier-13800138000'));
  await until(() => store.getState().app.root === ROOT_SET_USERNAME);
  // Records the root at every change of the store, since leaving the screen and coming back would
  // not show in a check at the end.
  const roots: unknown[] = [];
  const stop = store.subscribe(() => roots.push(store.getState().app.root));
  store.dispatch(deepLinkingOpen({ host: hostOf(own), path: 'channel/general' }));
  // The first request belongs to the connection and a further one to `reachServer`, so from here
  // on the link is known to have got past its first check of the login.
  await until(async () => (await getCalls(own, 'GET /api/info')).length > 1);
  await new Promise((resolve) => setTimeout(resolve, 300));
  stop();
  operator.restore();
  expect(new Set(roots)).toEqual(new Set([ROOT_SET_USERNAME]));
});

it('leads nobody back into a workspace that they are leaving', async () => {
  const [url, other] = [await openTestServer(), await openTestServer()];
  // Leaves a session on `other`, so that there is somewhere to go after the logout.
  await logIn(other);
  await logIn(url);
  // The slow logout keeps the server in the state of being left while the link arrives, which is
  // the case that `isBeingLeft` turns away.
  await disturb(url, { call: 'POST logout', delay: 1000 });
  const seen = new Set<string>();
  store.dispatch(logout());
  const stop = store.subscribe(() => {
    const { app, server } = store.getState();
    // The loading screen is left out, as it belongs to the change of servers. Every other root is
    // noted together with its server.
    if (app.root !== ROOT_LOADING) seen.add(`${app.root} ${server.server}`);
  });
  store.dispatch(deepLinkingOpen({ host: hostOf(url), rid: 'GENERAL', path: 'channel/general' }, true));
  // Another one with a login opens, which may be that of an earlier test.
  await until(
    () => ![undefined, url].includes(getContext()?.server) && !!store.getState().login.isAuthenticated,
  );
  stop();
  // A single pair means that no inside or login screen of the server being left showed up in
  // between.
  expect([...seen]).toEqual([`${ROOT_INSIDE} ${getContext()!.server}`]);
  expect(await readUserId(url)).toBeNull();
});
