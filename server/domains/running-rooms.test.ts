/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, call, connect, signIn, start, stop } from '../test-client';

afterEach(stop);

/**
 * Serves to look up ids by name; the server started in each test keeps its own state, which has to
 * be asked for through calls.
 */
const { rooms, users, messages } = findSeed('demo')();
const roomId = (name: string) => rooms.named(name)?._id ?? '';
const userId = (name: string) => users.named(name)?._id ?? '';
const info = async (as: string, rid: string) => (await act(as, 'GET rooms.info', { roomId: rid })).room;
/**
 * The room as this user's own subscription describes it, with roles and preferences; undefined
 * once the user is out of the room.
 */
const own = async (as: string, rid: string) =>
  (await act(as, 'GET subscriptions.get', {})).update.find((found: any) => found.rid === rid);
/**
 * The newest message of a room. The family must suit the room's type: groups for private rooms,
 * channels for public ones.
 */
const latest = async (rid: string, family = 'groups') =>
  (await act('demo', `GET ${family}.history`, { roomId: rid, count: 1 })).messages[0];
const save = (as: string, rid: string, settings: object) =>
  act(as, 'method saveRoomSettings', [rid, settings]);

it('creates channels and groups, each under a name of its own', async () => {
  await start();
  const { userId: id, authToken } = await signIn('second');
  const client = await connect();
  await client.method('login', { resume: authToken });
  await client.subscribe('stream-notify-user', `${id}/subscriptions-changed`);
  // The name nobody belongs to no account. Creating a room passes over it, whereas creating a
  // direct conversation with it is refused.
  const create = (family: string, name: string, extraData = {}) =>
    act('demo', `POST ${family}.create`, { name, members: ['second', 'nobody'], readOnly: false, extraData });

  // The outer spaces go and the inner one becomes a hyphen in name, while fname keeps it.
  // Broadcasting makes the room read-only although readOnly is false, and a public channel drops
  // the wish for encryption.
  const { channel } = await create('channels', ' 出海 计划 ', { broadcast: true, encrypted: true });
  expect(channel).toMatchObject({ t: 'c', name: '出海-计划', fname: '出海 计划', ro: true, broadcast: true });
  expect(channel.encrypted).toBeUndefined();
  await client.find(({ fields }) => fields?.args?.[0] === 'inserted' && fields.args[1].rid === channel._id);
  expect(await own('demo', channel._id)).toMatchObject({ roles: ['owner'] });
  // Channels and groups share one set of names, so a group can't take a channel's title either.
  await expect(create('groups', '出海 计划')).rejects.toThrow(
    /^A channel.*\[error-duplicate-channel-name\]$/,
  );
  // Punctuation alone leaves nothing to make a name from.
  await expect(create('groups', '？！')).rejects.toThrow('error-invalid-room-name');
  // This title is new, but it shortens to 出海-计划, which is taken, so the name gets -1 at its end.
  // As a private group it may be encrypted.
  expect((await create('groups', '出海/计划', { encrypted: true })).group).toMatchObject({
    name: '出海-计划-1',
    encrypted: true,
  });
});

it('starts a discussion of a message inside a discussion in the outer room, once', async () => {
  await start();
  const parent = roomId('mist-launch');
  // The message lies in a discussion, whereas prid names the room around that discussion.
  const message = messages.inRoom(roomId('sunrise-curve'))[1];
  const asked = { prid: parent, pmid: message?._id, t_name: '滑块还是三档', reply: '', users: ['second'] };
  const { discussion } = await act('demo', 'POST rooms.createDiscussion', asked);
  expect(discussion).toMatchObject({
    rid: discussion._id,
    t: 'p',
    prid: parent,
    fname: '滑块还是三档',
    usersCount: 3,
  });
  // The outer room is told of the discussion by a message that carries its id.
  expect(await latest(parent)).toMatchObject({ t: 'discussion-created', drid: discussion.rid, dcount: 1 });
  // A second request for the same message, even from somebody else, finds the discussion that is
  // there.
  expect((await act('second', 'POST rooms.createDiscussion', asked)).discussion.rid).toBe(discussion.rid);
  // Naming the inner discussion as the parent is refused, so discussions stay one level deep.
  await expect(
    act('demo', 'POST rooms.createDiscussion', { ...asked, prid: roomId('sunrise-curve') }),
  ).rejects.toThrow('error-nested-discussion');
});

it('saves all settings or none, says what changed, and asks for the right to each', async () => {
  await start();
  const rid = roomId('lamp-names');
  await expect(save('second', rid, { roomTopic: '?' })).rejects.toThrow('error-action-not-allowed');
  // The topic alone would be accepted, but the name is taken. The next check shows that the topic
  // wasn't saved either.
  await expect(save('demo', rid, { roomTopic: '?', roomName: '读书会' })).rejects.toThrow('duplicate');
  expect((await info('demo', rid)).topic).toBeUndefined();
  // The picture travels as a data URL, and the avatar address must later give back the same bytes.
  const picture = `data:image/png;base64,${Buffer.from('picture').toString('base64')}`;
  const { result } = await save('demo', rid, {
    roomTopic: '投票到周五',
    roomType: 'c',
    joinCode: 'bird',
    roomAvatar: picture,
  });
  expect(result).toEqual({ result: true, rid });
  expect(await info('demo', rid)).toMatchObject({
    topic: '投票到周五',
    t: 'c',
    joinCodeRequired: true,
    avatarETag: expect.any(String),
  });
  // Subscriptions carry the room's type as well, so it has to change for the other members too.
  expect((await own('second', rid)).t).toBe('c');
  expect((await call(`GET /avatar/room/${rid}`)).body).toBe('picture');
  // The room is public by now, so its history is read through the channels family.
  const told = (await act('demo', 'GET channels.history', { roomId: rid, count: 3 })).messages;
  // Sorted, so the order in which the changes are announced isn't part of the test.
  expect(told.map(({ t }: any) => t).sort()).toEqual([
    'room_changed_avatar',
    'room_changed_privacy',
    'room_changed_topic',
  ]);
});

it('pages through members, and adds, mutes, promotes and removes them', async () => {
  await start();
  const rid = roomId('fujian-shops');
  // At most 25 members come at a time, so 60 of them take three pages: 25, 25 and 10.
  const page = async (skip: number) =>
    (await act('demo', 'method getUsersOfRoom', [rid, true, { skip, limit: 25 }])).result.records;
  const members = [...(await page(0)), ...(await page(25)), ...(await page(50))];
  // The set drops repeated ids, so overlapping pages would leave it short of 60.
  expect(new Set(members.map(({ _id }) => _id)).size).toBe(60);

  const change = (as: string, what: string, who: string) =>
    act(as, `POST channels.${what}`, { roomId: rid, userId: userId(who) });
  // Muting names the person by username, whereas the calls in change take a user id.
  const mute = (as: string, method: string) => act(as, `method ${method}`, [{ rid, username: 'linwei' }]);
  const write = () => act('linwei', 'POST chat.sendMessage', { message: { rid, msg: '在' } });
  await expect(mute('second', 'muteUserInRoom')).rejects.toThrow('Not allowed');
  await mute('demo', 'muteUserInRoom');
  expect((await info('demo', rid)).muted).toEqual(['linwei']);
  expect(await latest(rid, 'channels')).toMatchObject({ t: 'user-muted', msg: 'linwei' });
  await expect(write()).rejects.toThrow('You_have_been_muted');
  await mute('demo', 'unmuteUserInRoom');
  await write();

  // The last owner can neither give up the role nor leave, and each way has its own error.
  await expect(change('demo', 'removeOwner', 'demo')).rejects.toThrow('error-remove-last-owner');
  await expect(change('demo', 'leave', 'demo')).rejects.toThrow('error-you-are-last-owner');
  // With a second owner in place, the first one can be removed.
  await change('demo', 'addOwner', 'second');
  expect(await latest(rid, 'channels')).toMatchObject({
    t: 'subscription-role-added',
    msg: 'second',
    role: 'owner',
  });
  await change('second', 'kick', 'demo');
  await act('demo', 'POST channels.join', { roomId: rid });
  // Joining again makes a plain member: the owner role doesn't come back, which is why adding
  // somebody is refused just below.
  expect((await own('demo', rid)).roles).toEqual([]);
  const add = (as: string) => act(as, 'method addUsersToRoom', [{ rid, users: ['zhangyutong'] }]);
  await expect(add('demo')).rejects.toThrow('Not allowed');
  await add('admin');
  expect(await latest(rid, 'channels')).toMatchObject({ t: 'au', msg: 'zhangyutong' });
});

it('asks an account with an authenticator app for its code before it changes a room', async () => {
  await start();
  const login = { user: 'secure', password: 'halvora-demo', code: '654321' };
  // Uses call instead of act, because the test looks at the refusal's body and at the status.
  const { userId: id, authToken } = (await call('POST login', login)).body.data;
  const headers = { 'X-User-Id': id, 'X-Auth-Token': authToken };
  const create = (more = {}) => call('POST channels.create', { name: '值守' }, { ...headers, ...more });
  // The code given at sign-in doesn't cover later calls: without one in its own headers, the
  // request is refused and names the method to use.
  expect((await create()).body).toMatchObject({ errorType: 'totp-required', details: { method: 'totp' } });
  expect((await create({ 'x-2fa-code': '654321', 'x-2fa-method': 'totp' })).status).toBe(200);
});

it('invites by links that run out', async () => {
  await start();
  const rid = roomId('lamp-names');
  // The days stay at 7, so only maxUses decides whether two requests ask for the same invite.
  const find = (as: string, maxUses: number) => act(as, 'POST findOrCreateInvite', { rid, days: 7, maxUses });
  await expect(find('second', 1)).rejects.toThrow('Not allowed');
  const invite = await find('demo', 1);
  // The invite's path is a query value inside the link, so its slash appears as %2F.
  expect(invite).toMatchObject({
    url: expect.stringContaining(`path=invite%2F${invite._id}`),
    uses: 0,
    maxUses: 1,
  });
  // The same limits give back the existing invite; another number of uses makes a new one.
  expect((await find('demo', 1))._id).toBe(invite._id);
  expect((await find('demo', 5))._id).not.toBe(invite._id);
  const use = (as: string) => act(as, 'POST useInviteToken', { token: invite._id });
  // This takes the single use, so the next person is refused and the token no longer counts as
  // valid.
  expect((await use('agent')).room).toMatchObject({ rid, t: 'p', fname: '给新灯起名字' });
  await expect(use('admin')).rejects.toThrow('error-invalid-token');
  expect((await call('POST validateInviteToken', { token: invite._id })).body.valid).toBe(false);
});

it('keeps what members want to hear and see, and who has read a message', async () => {
  await start();
  const rid = roomId('lamp-names');
  const prefer = (notifications: object) =>
    act('demo', 'POST rooms.saveNotification', { roomId: rid, notifications });
  // Values arrive as text and are stored by type: '1' becomes true and '3' becomes the number 3.
  await prefer({ disableNotifications: '1', desktopNotificationDuration: '3' });
  // A key that isn't a notification setting is refused, so this call can't be used to change
  // roles.
  await expect(prefer({ roles: 'owner' })).rejects.toThrow('error-invalid-settings');
  await act('demo', 'GET chat.ignoreUser', { rid, userId: userId('caoxin'), ignore: true });
  expect(await own('demo', rid)).toMatchObject({
    disableNotifications: true,
    desktopNotificationDuration: 3,
    ignored: [userId('caoxin')],
  });

  const direct = [userId('demo'), userId('second')].sort().join('');
  const write = (as: string, to: string) =>
    act(as, 'POST chat.sendMessage', { message: { rid: to, msg: '看到了吗' } });
  // The block shows in the subscription of the person blocked, and it stops that person from
  // writing.
  await act('demo', 'method blockUser', [{ rid: direct, blocked: userId('second') }]);
  expect(await own('second', direct)).toMatchObject({ blocked: true });
  await expect(write('second', direct)).rejects.toThrow('room_is_blocked');

  // Switched on before the message is written, because the message is expected to start out as
  // unread.
  await call('POST /_control/settings', {
    Message_Read_Receipt_Enabled: true,
    Message_Read_Receipt_Store_Users: true,
  });
  const { message } = await write('demo', rid);
  expect(message.unread).toBe(true);
  const readers = async () =>
    (await act('demo', 'GET chat.getMessageReadReceipts', { messageId: message._id })).receipts.map(
      ({ user }: any) => user.username,
    );
  // The message is still unread after caoxin and turns read with second: one reader isn't enough.
  for (const reader of ['caoxin', 'second']) {
    await act(reader, 'POST subscriptions.read', { rid });
    expect((await latest(rid)).unread).toBe(reader === 'caoxin');
  }
  // The author isn't listed among the readers.
  expect(await readers()).toEqual(['caoxin', 'second']);
});

it('closes rooms: for reading only, or for good', async () => {
  await start();
  const roomToClose = { roomId: roomId('lamp-names') };
  await act('demo', 'POST groups.archive', roomToClose);
  // Archiving closes the room for the other members too, not just for whoever asked.
  expect(await own('second', roomToClose.roomId)).toMatchObject({ open: false });
  const message = { rid: roomToClose.roomId, msg: '?' };
  await expect(act('demo', 'POST chat.sendMessage', { message })).rejects.toThrow('archived');
  // Being a member isn't enough to delete the room, and the refusal leaves it in place for the
  // owner's own call.
  await expect(act('second', 'POST groups.delete', roomToClose)).rejects.toThrow('Not allowed');
  await act('demo', 'POST groups.delete', roomToClose);
  expect(await own('second', roomToClose.roomId)).toBeUndefined();
  // A team's main room can't be deleted as a plain room.
  const mainRoom = { roomId: roomId('mist-team') };
  await expect(act('demo', 'POST rooms.delete', mainRoom)).rejects.toThrow(
    'error-cannot-delete-team-channel',
  );
});
