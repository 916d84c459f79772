/*
 * Runs sequences of actions through the whole root reducer and compares what comes out. Each row
 * of the table gives the actions, a function that reads the part of interest, and the value
 * expected there; a helper folds the actions over one shared starting state. Two further tests
 * check that actions without effect keep the identical objects, and that no two action types share
 * a string. The actions come from the real action creators, so creators and reducers are tested
 * together.
 */
import type { AppAction } from './actions';
import { setActiveUsers } from './actions/activeUsers';
import { appInit, appReady, appStart, setMasterDetail } from './actions/app';
import { createChannelFailure, createChannelSuccess } from './actions/createChannel';
import { createDiscussionRequest } from './actions/createDiscussion';
import { encryptionInit, encryptionSet, encryptionSetBanner } from './actions/encryption';
import { inquiryQueueAdd, inquiryQueueRemove, inquiryQueueUpdate } from './actions/inquiry';
import {
  inviteLinksFailure,
  inviteLinksRequest,
  inviteLinksSetParams,
  inviteLinksSetToken,
} from './actions/inviteLinks';
import {
  loginFailure,
  loginSuccess,
  logout,
  registerRequest,
  setLocalAuthenticated,
  setUser,
} from './actions/login';
import { setAllPreferences } from './actions/preferences';
import { removeRoles, setRoles, updateRoles } from './actions/roles';
import { leaveRoom, removedRoom, subscribeRoom, unsubscribeRoom } from './actions/room';
import { closeServerDropdown, closeSortDropdown, roomsFailure, roomsRefresh } from './actions/rooms';
import { addUser, removeUser, reset, setLoading } from './actions/selectedUsers';
import { selectServerRequest, selectServerSuccess } from './actions/server';
import { updateUnreadNumber } from './actions/unread';
import { addUserTyping, removeUserTyping } from './actions/usersTyping';
import { requestCode, requestCodeFailure, requestCodeSuccess } from './actions/verifyCode';
import * as actionTypes from './actionTypes';
import { rootReducer, type RootState } from './rootReducer';

/**
 * Given `undefined`, each slice starts from its own default, and `appReady` is then already
 * applied to it. Every sequence begins with this one object, so a reducer that mutated its state
 * would let one case spoil the next.
 */
const initial = rootReducer(undefined, appReady());
/**
 * `reduce` also hands over an index and the array, which the combined reducer ignores. Without
 * actions the answer is `initial` itself.
 */
const after = (...actions: AppAction[]) => actions.reduce<RootState>(rootReducer, initial);

const ann = { _id: '1', name: 'ann', fname: 'Ann' };
/**
 * Shares its `name` with `ann` but not its `_id`. After adding ann, ben and this one, removing ann
 * must leave `[ben]`; if users were matched by `_id`, this one would stay behind.
 */
const namesake = { _id: '2', name: 'ann', fname: 'Another Ann' };
const ben = { _id: '3', name: 'ben' };
/**
 * Queued twice under one `_id`. An update must reach both copies, even with another entry between
 * them, which gives `['new', undefined, 'new']`, and a single removal must take both.
 */
const waiting = { _id: 'q1', rid: 'r1' };
const user = { id: 'u1', token: 't' };

/**
 * The `first` list starts a wait and, after a reset, tries to end it while the wait for `second`
 * runs. Loading must then still be true.
 */
const [first, second] = [['ann'], ['ben']];

/**
 * A row holds its title, the actions in order, the reader and the expected value. The order of
 * actions is often the point: leaving r1 and then r2 makes r2 the current room, so the late
 * `removedRoom('r1')` drops just the entry of r1, and `isDeleting` stays true with `{ r2: ['r3']
 * }` left. Likewise `days: 7` is gone once an invite token is set, whereas `maxUses: 5`, set after
 * the token, is kept.
 */
const cases: [string, AppAction[], (state: RootState) => unknown, unknown][] = [
  [
    'a start without text clears the old one',
    [appStart({ root: 'loading', text: 'Wait' }), appStart({ root: 'outside' })],
    ({ app }) => [app.root, app.text],
    ['outside', undefined],
  ],
  [
    'what was left for another choice of people doesn’t end the wait for that one',
    [setLoading(true, first), reset(), setLoading(true, second), setLoading(false, first)],
    ({ selectedUsers }) => selectedUsers.loading,
    true,
  ],
  [
    'the restore resets the login but keeps the root, and opens no lock',
    [appStart({ root: 'inside' }), setLocalAuthenticated(false), loginSuccess(user), appInit()],
    ({ app, login }) => [app.root, app.ready, login],
    ['inside', false, { ...initial.login, isLocalAuthenticated: false }],
  ],
  [
    'a login replaces the user that updates were merged into',
    [setUser({ name: 'Ann' }), setUser({ status: 'away' }), loginSuccess(user)],
    ({ login }) => login.user,
    user,
  ],
  [
    'a sign-up clears the last failure',
    [loginFailure('no'), registerRequest('carrier')],
    ({ login }) => [login.failure, login.error, login.isFetching],
    [false, {}, true],
  ],
  [
    'selecting a server forgets the version of the last one',
    [selectServerSuccess('https://a', '3.9.0'), selectServerRequest('https://b')],
    ({ server }) => [server.server, server.version, server.connected, server.loading],
    ['https://b', undefined, false, true],
  ],
  [
    'no stored preferences leave the defaults',
    [setAllPreferences(null)],
    ({ sortPreferences }) => sortPreferences,
    initial.sortPreferences,
  ],
  [
    'a reload keeps the last failure until a request',
    [roomsFailure('no'), roomsRefresh()],
    ({ rooms }) => [rooms.failure, rooms.errorMessage, rooms.isFetching],
    [true, 'no', true],
  ],
  [
    'close requests flip their own flags only',
    [closeServerDropdown(), closeServerDropdown(), closeSortDropdown()],
    ({ rooms }) => [
      rooms.closeServerDropdown,
      rooms.closeSortDropdown,
      rooms.showServerDropdown,
      rooms.showSortDropdown,
    ],
    [false, true, false, false],
  ],
  [
    'the newest room stands first, even twice',
    [subscribeRoom('b'), subscribeRoom('a'), subscribeRoom('a')],
    ({ room }) => room.rooms,
    ['a', 'a', 'b'],
  ],
  [
    'a room opened twice stays until both are closed',
    [subscribeRoom('b'), subscribeRoom('a'), subscribeRoom('a'), unsubscribeRoom('a')],
    ({ room }) => room.rooms,
    ['a', 'b'],
  ],
  [
    'a removed room stays named',
    [leaveRoom('channel', { rid: 'r1', t: 'c' }), removedRoom('r1')],
    ({ room }) => [room.rid, room.isDeleting, room.ending],
    ['r1', false, {}],
  ],
  [
    'of two rooms that are left, the end of the first is not that of the second',
    [
      leaveRoom('channel', { rid: 'r1', t: 'c' }),
      leaveRoom('team', { rid: 'r2', t: 'c' }, ['r3']),
      removedRoom('r1'),
    ],
    ({ room }) => [room.rid, room.isDeleting, room.ending],
    ['r2', true, { r2: ['r3'] }],
  ],
  [
    'unread counts not given are kept',
    [updateUnreadNumber({ all: 5, teams: 5 }), updateUnreadNumber({ direct: 3 })],
    ({ unreadNumber }) => unreadNumber,
    { all: 5, direct: 3, teams: 5, channels: 0, discussions: 0 },
  ],
  [
    'presence is replaced user by user, and outlives a logout',
    [
      setActiveUsers({ a: { status: 'online', statusText: 'here' }, b: { status: 'away' } }),
      setActiveUsers({ a: { status: 'offline' } }),
      logout(),
    ],
    ({ activeUsers }) => activeUsers,
    { a: { status: 'offline' }, b: { status: 'away' } },
  ],
  [
    'an inquiry queued twice is updated and removed as one',
    [
      inquiryQueueAdd(waiting),
      inquiryQueueAdd({ _id: 'q2', rid: 'r2' }),
      inquiryQueueAdd(waiting),
      inquiryQueueUpdate({ ...waiting, name: 'new' }),
    ],
    ({ inquiry }) => inquiry.queued.map(({ name }) => name),
    ['new', undefined, 'new'],
  ],
  [
    'an inquiry queued twice leaves at once',
    [inquiryQueueAdd(waiting), inquiryQueueAdd(waiting), inquiryQueueRemove('q1')],
    ({ inquiry }) => inquiry.queued,
    [],
  ],
  [
    'a role without description is described by its id',
    [setRoles({ owner: 'Owner', guest: 'Guest' }), updateRoles('owner', ''), removeRoles('guest')],
    ({ roles }) => roles,
    { owner: 'owner' },
  ],
  [
    'clearing the banner keeps encryption on',
    [encryptionSet(true, 'SAVE_PASSWORD'), encryptionSetBanner()],
    ({ encryption }) => encryption,
    { enabled: true, banner: undefined },
  ],
  [
    'setting up encryption starts afresh, under the banner that stands',
    [encryptionSet(true, 'SAVE_PASSWORD'), encryptionInit()],
    ({ encryption }) => encryption,
    { enabled: false, banner: 'SAVE_PASSWORD' },
  ],
  [
    'picked users are told apart by name',
    [addUser(ann), addUser(ben), addUser(namesake), removeUser(ann)],
    ({ selectedUsers }) => selectedUsers.users,
    [ben],
  ],
  [
    'a failed creation keeps the last room, and each kind has its own state',
    [
      createChannelSuccess({ rid: 'r1' }),
      createChannelFailure('no', true),
      createDiscussionRequest({ prid: 'r1', t_name: 'Talk', reply: '', users: [] }),
    ],
    ({ createChannel, createDiscussion }) => [createChannel, createDiscussion.isFetching],
    [{ isFetching: false, failure: true, result: { rid: 'r1' }, error: 'no' }, true],
  ],
  [
    'an invite token replaces the whole state',
    [
      inviteLinksSetParams({ days: 7 }),
      inviteLinksSetToken('abc', 'https://a', 9),
      inviteLinksSetParams({ maxUses: 5 }),
    ],
    ({ inviteLinks }) => inviteLinks,
    { token: 'abc', server: 'https://a', openedAt: 9, maxUses: 5 },
  ],
  [
    'a failed invite forgets its token',
    [inviteLinksSetToken('abc', 'https://a'), inviteLinksFailure()],
    ({ inviteLinks }) => inviteLinks,
    { token: '', days: 1, maxUses: 0, invite: {} },
  ],
  [
    'a code request drops the last reply',
    [requestCodeSuccess({ success: true }), requestCode('123')],
    ({ verifyCode }) => verifyCode,
    { isFetching: true, isCodeSended: false, error: null },
  ],
  [
    'a failed code request carries its reply',
    [requestCode('123'), requestCodeFailure({ msg: 'no' })],
    ({ verifyCode }) => verifyCode,
    { isFetching: false, isCodeSended: false, error: null, sendCodeResult: { msg: 'no' } },
  ],
];

// Each row is spread over the four parameters. `%s` prints the title, which the callback itself
// has no use for.
test.each(cases)('%s', (_, actions, read, expected) => {
  // The strict comparison tells a key set to `undefined` from a missing one. So `banner:
  // undefined` must be present after the banner is cleared, and `sendCodeResult` must be absent
  // after a new code request; `toEqual` would accept either.
  expect(read(after(...actions))).toStrictEqual(expected);
});

// Identity matters because a reader that compares by reference takes a new object for a change.
test('what changes nothing leaves the identical state', () => {
  const state = after(addUserTyping('ann'), inviteLinksSetToken('abc', 'https://a'));
  // The combined reducer returns the old root object just when every slice returned its old one,
  // so this line covers all reducers at once, not only the one for typing.
  expect(rootReducer(state, addUserTyping('ann'))).toBe(state);
  // The token asked for is the one already held, so the request must not touch the state.
  expect(rootReducer(state, inviteLinksRequest('abc'))).toBe(state);
  // The exception: removing filters into a new array though ben was not in it, so the slice is
  // equal in content but not identical.
  expect(rootReducer(state, removeUserTyping('ben')).usersTyping).not.toBe(state.usersTyping);

  const resized = rootReducer(state, setMasterDetail(true));
  // With the old `app` put back, the rest must equal the former state, which shows that the action
  // touched no other slice.
  expect({ ...resized, app: state.app }).toEqual(state);
  // `toEqual` would also pass for a copy, so the identity of an untouched slice is checked by
  // itself.
  expect(resized.login).toBe(state.login);
});

test('every action type is its own', () => {
  // An export is either a plain string, such as `LOGOUT`, or a group of them. `flatMap` keeps a
  // string as one entry and unpacks the group's array.
  const types = Object.values(actionTypes).flatMap((group) =>
    typeof group === 'string' ? group : Object.values(group),
  );
  // A set drops duplicates, so the sizes match only if all strings differ. Were two equal, one
  // dispatch would set off the reducers of both.
  expect(new Set(types).size).toBe(types.length);
  // Adding or removing an action type means changing this count as well.
  expect(types).toHaveLength(108);
  // Pins one string whose wording cannot be told from its group and key.
  expect(actionTypes.METEOR.FAILURE).toBe('METEOR_CONNECT_FAILURE');
});
