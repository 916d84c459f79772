/*
 * Runs the bound operations against a fake transport and checks the requests they make and what
 * they make of the answers. `setUp` builds that transport: its functions note the call in a list
 * and then return or throw one fixed answer. The table test looks at outgoing calls alone, one per
 * operation. The tests after it cover what depends on the server's version, on encryption or on
 * the reply, refusals and failures included. Each `setUp` has its own list, so nothing carries
 * over between tests.
 */
import { BASE_API_URL } from '@/platform/buildSettings';
import { Refusal } from '@/platform/refusal';
import type { Transport } from '../types';
import { bindOperations } from '.';
import { CREATION_LIMIT } from './creationLimit';

/**
 * The first element is the label given to `record`, the rest are the arguments in order. Labels
 * aren't always the transport's own names: `methodCallWrapper` is noted as 'method' and
 * `editionRequest` as 'edition', while `postText` shares 'post' with `post`, so a test can't tell
 * those two apart.
 */
type Call = unknown[];

/** Records what goes out; every call gets the same answer. */
const setUp = ({ answer, version = '3.13.0' }: { answer?: unknown; version?: string | null } = {}) => {
  const calls: Call[] = [];
  const record =
    (way: string) =>
    async (...args: unknown[]) => {
      // Noted before the answer is looked at, so a call that goes on to fail is still in the list.
      calls.push([way, ...args]);
      // An Error as `answer` is thrown instead of returned, which lets a test choose a failing
      // transport by the value alone.
      if (answer instanceof Error) {
        throw answer;
      }
      return answer;
    };
  const transport = {
    server: BASE_API_URL,
    environment: {
      // With real names switched on, the typing row expects '李雷' to go out and not the username
      // 'li'.
      settings: () => ({ UI_Use_Real_Name: true }),
      version: () => version,
      user: () => ({ id: 'me', token: 'own', username: 'li', name: '李雷' }),
    },
    get: record('get'),
    plainPost: record('plainPost'),
    del: record('del'),
    post: record('post'),
    postText: record('post'),
    methodCall: record('methodCall'),
    methodCallWrapper: record('method'),
    editionRequest: record('edition'),
  } as Transport;
  return { calls, operations: bindOperations(transport) };
};

type Operations = ReturnType<typeof bindOperations>;

/**
 * The request body expected when an owner is made. The row also passes `t` and `isOwner`, which
 * choose the endpoint and must not turn up in the body.
 */
const member = { roomId: 'r', userId: 'u' } as const;
const newRoom = { name: 'n', users: ['a'], readOnly: false, broadcast: false, encrypted: true };
const extraData = { broadcast: false, encrypted: true };

// A row holds the words for the test's title, the operation to run and the single call expected
// from it. The toggles differ in what their flag means: `toggleStarMessage('m', true)` is given
// the present state and so takes the star away, while `toggleRead(true, 'r')` is given the wanted
// one. Pages of people nearby count from 1, so page 3 at 100 a page starts at offset (3 - 1) * 100
// = 200.
test.each<[string, (operations: Operations) => unknown, Call]>([
  ['a public channel', (o) => o.leaveRoom('r', 'c'), ['post', 'channels.leave', { roomId: 'r' }]],
  ['a private group', (o) => o.deleteRoom('r', 'p'), ['post', 'groups.delete', { roomId: 'r' }]],
  ['direct messages', (o) => o.hideRoom('r', 'd'), ['post', 'im.close', { roomId: 'r' }]],
  ['omnichannel', (o) => o.getRoomCounters('r', 'l'), ['get', 'channels.counters', { roomId: 'r' }]],
  ['joining a group', (o) => o.joinRoom('r', 'code', 'p'), ['method', 'joinRoom', 'r']],
  [
    'joining a channel',
    (o) => o.joinRoom('r', 'code', 'c'),
    ['post', 'channels.join', { roomId: 'r', joinCode: 'code' }],
  ],
  ['marking unread', (o) => o.toggleRead(true, 'r'), ['post', 'subscriptions.unread', { roomId: 'r' }]],
  ['marking read', (o) => o.toggleRead(false, 'r'), ['post', 'subscriptions.read', { rid: 'r' }]],
  [
    'a starred message',
    (o) => o.toggleStarMessage('m', true),
    ['post', 'chat.unStarMessage', { messageId: 'm' }],
  ],
  [
    'a message without pin',
    (o) => o.togglePinMessage('m', false),
    ['post', 'chat.pinMessage', { messageId: 'm' }],
  ],
  [
    'making an owner',
    (o) => o.toggleRoomOwner({ ...member, t: 'p', isOwner: true }),
    ['post', 'groups.addOwner', member],
  ],
  [
    'a private channel in a team',
    (o) => o.createChannel({ ...newRoom, type: true, teamId: 't' }),
    [
      'post',
      'groups.create',
      { name: 'n', members: ['a'], readOnly: false, extraData: { ...extraData, teamId: 't' } },
      CREATION_LIMIT,
    ],
  ],
  [
    'a private team',
    (o) => o.createTeam({ ...newRoom, type: true }),
    [
      'post',
      'teams.create',
      { name: 'n', users: ['a'], type: 1, room: { readOnly: false, extraData } },
      CREATION_LIMIT,
    ],
  ],
  [
    'a group to a team',
    (o) => o.convertChannelToTeam({ rid: 'r', name: 'n', type: 'p' }),
    ['plainPost', 'groups.convertToTeam', { roomId: 'r', roomName: 'n' }],
  ],
  [
    'a channel to a team',
    (o) => o.convertChannelToTeam({ rid: 'r', name: 'n', type: 'c' }),
    ['plainPost', 'channels.convertToTeam', { channelId: 'r', channelName: 'n' }],
  ],
  [
    'a team to a channel, keeping its rooms',
    (o) => o.convertTeamToChannel({ teamId: 't', selected: [] }),
    ['plainPost', 'teams.convertToChannel', { teamId: 't' }],
  ],
  [
    'team rooms without a filter',
    (o) => o.getTeamListRoom({ teamId: 't', count: 25, offset: 0, type: 'all', filter: '' }),
    ['get', 'teams.listRooms', { teamId: 't', count: 25, offset: 0, type: 'all' }],
  ],
  ['typing', (o) => o.emitTyping('r'), ['methodCall', 'stream-notify-room', 'r/typing', '李雷', true]],
  [
    'an id that would change the path',
    (o) => o.getDepartmentInfo('../x?y'),
    ['get', 'livechat/department/..%2Fx%3Fy', { includeAgents: false }],
  ],
  [
    'the third page of people nearby',
    (o) => o.getUserNearbyList([120, 30], 3),
    [
      'edition',
      {
        path: 'users.nearest?count=100&offset=200',
        method: 'POST',
        body: { coordinates: [120, 30], distance: 30000 },
        auth: { token: 'own', uid: 'me' },
      },
    ],
  ],
])('what goes out for %s', async (_, run, expected) => {
  // This bare answer lacks the fields some operations look for, such as the `rooms` of
  // `getTeamListRoom`, and those reject. Their rejection is swallowed because the request has been
  // noted by then.
  const { calls, operations } = setUp({ answer: { success: true } });
  // There is no answer that suits them all.
  await Promise.resolve(run(operations)).catch(() => {});
  // Strict equality also tells a missing key from one set to undefined. An empty filter or an
  // absent `teamId` therefore has to be left out of the body altogether. Wrapping `expected` in a
  // list also fails an operation that sends a second request.
  expect(calls).toStrictEqual([expected]);
});

test('threads are marked read only on servers that know it', async () => {
  // The limit itself counts as new enough: 3.3.9 sends nothing and 3.4.0 sends one call. A version
  // that isn't known yet, null, is treated like an old server.
  for (const [version, count] of [
    ['3.3.9', 0],
    [null, 0],
    ['3.4.0', 1],
  ] as const) {
    const { calls, operations } = setUp({ version });
    await operations.readThreads('m');
    expect(calls).toHaveLength(count);
  }
});

test('an edited message leaves as its room encrypts it', async () => {
  const { calls, operations } = setUp();
  // The second argument does the encrypting, and its result is what must be sent: 'cipher' is in
  // the body and 'secret' nowhere.
  await operations.editMessage({ id: 'm', rid: 'r', msg: 'secret' }, async ({ rid }) => ({
    rid,
    msg: 'cipher',
  }));
  expect(calls).toStrictEqual([['post', 'chat.update', { roomId: 'r', msgId: 'm', text: 'cipher' }]]);
});

test('a new conversation is known by its id, whichever way the server names it', async () => {
  // Whichever of the two fields is given, the result must carry both with the same value.
  for (const room of [{ _id: 'r' }, { rid: 'r' }]) {
    const { operations } = setUp({ answer: { success: true, room } });
    expect((await operations.createDirectMessage('li.lei')).room).toMatchObject({ _id: 'r', rid: 'r' });
  }
  // A room with neither field has to reject, since there would be nothing to open.
  const { operations } = setUp({ answer: { success: true, room: {} } });
  await expect(operations.createGroupChat(['li.lei', 'han.mei'])).rejects.toThrow();
});

test('what the operator refuses is no success', async () => {
  // The transport resolves here, so the operations themselves must notice `success: false`. Two of
  // them reject with the server's own text, while the lookup of several users settles for an empty
  // list.
  const refusal = { success: false, msg: '验证码错误' };
  const { operations } = setUp({ answer: refusal });
  const auth = { token: 'token', uid: 'uid' };
  await expect(operations.onePassResister({ token: 'carrier' })).rejects.toMatchObject({ msg: refusal.msg });
  await expect(operations.deleteUser({ token: auth })).rejects.toMatchObject({ msg: refusal.msg });
  await expect(operations.getUserInfoByIds('a,b')).resolves.toEqual([]);
});

test('a method may answer a refusal as its result', async () => {
  // Puts the answer in place of the method's result. An object with an `error` must reject and
  // pass its text on as `words`; true and null both count as saved.
  const save = (answer: unknown) =>
    setUp({ answer }).operations.editLivechat(
      { _id: 'v', livechatData: {} },
      { _id: 'r', tags: [], livechatData: {} },
    );
  await expect(save({ error: '电话号码无效' })).rejects.toMatchObject({ words: '电话号码无效' });
  await expect(save(true)).resolves.toBeUndefined();
  await expect(save(null)).resolves.toBeUndefined();
});

test('a server that keeps no project groups tells none, and one that is out of reach has failed', async () => {
  // A 404 refusal and an unsuccessful reply both mean that there are no groups to tell of, hence
  // null. Another error must come through unchanged, so that a lost connection isn't taken for a
  // server without groups.
  const askWith = (answer: unknown) => setUp({ answer }).operations.getUserProjectGroups('u');
  await expect(askWith(new Refusal({ code: 404, msg: '无此url' }))).resolves.toBeNull();
  await expect(askWith({ success: false })).resolves.toBeNull();
  await expect(askWith(new Error('网络异常'))).rejects.toThrow('网络异常');
});

test('a code request that fails answers a text to show', async () => {
  // The operation resolves even though the transport throws, so callers find the failure in `msg`.
  // An address stuck to the end of the message is cut off before it is shown.
  const sendWith = (message: string) => setUp({ answer: new Error(message) }).operations.sendCode('139');
  await expect(sendWith('请求超时')).resolves.toEqual({ msg: '请求超时' });
  await expect(sendWith('网络异常https://chat.example/api/v1/sms.sent')).resolves.toEqual({
    msg: '网络异常',
  });
});
