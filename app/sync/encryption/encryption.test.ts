/** @jest-environment node */
import {
  act,
  calm,
  changeSettings,
  disturb,
  getCalls,
  logIn,
  logOutEverywhere,
  openTestServer,
  turn,
  until,
} from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { getDatabase, saveBatch, type SubscriptionRecord } from '@/database';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CURRENT_SERVER, E2E_PRIVATE_KEY, E2E_PUBLIC_KEY } from '@/lib/storageKeys';
import * as alerts from '@/platform/alert';
import { networkFailure } from '@/platform/failure';
import { store } from '@/store';
import { encryptionDecodeKey } from '@/store/actions/encryption';
import { logout } from '@/store/actions/login';

import type { ServerContext } from '../context';
import { followRoom, resendMessage, sendMessage } from '../messages';
import { storeMessages } from '../messages/storeMessages';
import type { MessagePayload } from '../messages/types';
import { importPrivateKey } from './cipher';
import { draftKey } from './draftKeys';
import { getEncryption } from './Encryption';
import { EncryptionRoom, type StoredKey } from './EncryptionRoom';
import { changePassword, readGeneratedPassword, startEncryption } from './ownKeys';
import { decodePrivateKey, encodePrivateKey } from './password';
import vector from './testVector.json';

/**
 * Keeps dialogs from being opened and records what they would have said; the test of the wrong
 * password reads the title from these calls.
 */
const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);
const state = () => store.getState().encryption;
/**
 * The keys that the app itself has sent to the server, oldest first. What act sends for a user on
 * another client isn't among them.
 */
const publishedBy = (url: string) => getCalls(url, 'POST e2e.setUserPublicAndPrivateKeys');

/**
 * The setting is on before anybody logs in, so a login on this server sets up the user's keys
 * without further steps. A test that has to prepare the client before that opens its server with
 * openTestServer and switches the setting on later.
 */
async function openServer() {
  const url = await openTestServer();
  await changeSettings(url, { E2E_Enable: true });
  return url;
}

/** "second", with the keys of the test vector, on another client. */
async function openPeer(url: string, rid: string) {
  // Goes to the server as "second", past the app's store and database, so that what the app knows
  // of it has to reach it from the server.
  const as = <Answer>(call: string, params: object) => act<Answer>(url, 'second', call, params);
  const { public_key, private_key } = vector;
  await as('POST e2e.setUserPublicAndPrivateKeys', { public_key, private_key });
  const privateKey = JSON.parse(await decodePrivateKey(private_key, vector.password, vector.userId));
  const peer = new EncryptionRoom({
    context: {
      client: {
        // These calls are all that the peer's context offers, with neither database nor store. The
        // room is the one that openPeer was given, whatever id the call is made with.
        e2eSetRoomKeyID: (_rid: string, keyID: string) => as('POST e2e.setRoomKeyID', { rid, keyID }),
        e2eGetUsersOfRoomWithoutKey: () => as('GET e2e.getUsersOfRoomWithoutKey', { rid }),
        e2eUpdateGroupKey: (uid: string, _rid: string, key: string) =>
          as('POST e2e.updateGroupKey', { uid, rid, key }),
      },
    } as never,
    rid,
    own: {
      userId: 'second',
      privateKey: await importPrivateKey(privateKey),
      publicKey: JSON.parse(public_key),
    },
    // Asks the server at each call, so a handshake repeated later finds a copy of the key that has
    // been handed over in the meantime. Without a subscription or a copy, E2EKey is undefined.
    async findStored() {
      const { update } = await as<{ update: (StoredKey & { rid: string })[] }>('GET subscriptions.get', {});
      return { E2EKey: update.find((each) => each.rid === rid)?.E2EKey };
    },
    // The peer writes nothing down: its room key lives in memory or comes from the server's copy.
    store: async () => {},
    draft: { read: async () => null, write: async () => {} },
  });
  return { peer, as };
}

const ROOM = 'secrets';
/**
 * Queries anew each time and gives undefined where the row is gone, which the tests of removal
 * wait for. A record must not be kept across such a change.
 */
const findRoom = async ({ database }: ServerContext) =>
  (await database.get('subscriptions').query(Q.where('name', ROOM)).fetch())[0];

/** Logged in, with an encrypted room that "second" is a member of. */
async function enterRoom() {
  const url = await openServer();
  const context = await logIn(url);
  // The user's own keys have to be there before the room is used. The peer is opened last, since
  // it needs the room's id, but before any message is sent, so that "second" has a public key when
  // the app first shares the room's key.
  await until(() => state().enabled);
  const room = { name: ROOM, users: ['second'], type: true, encrypted: true };
  await context.client.createChannel({ ...room, readOnly: false, broadcast: false });
  await until(async () => (await findRoom(context))?.encrypted);
  const { rid } = (await findRoom(context))!;
  const uid = store.getState().login.user.id!;
  return { url, context, rid, uid, ...(await openPeer(url, rid)) };
}

/** Has the peer keep the room's key to itself until the answer is called. */
function withholdKey(peer: EncryptionRoom) {
  // Replaces the call on the client object that the peer already uses. The peer can then still
  // make a key and announce its id, and encrypt with it, while the copies for other members go
  // nowhere. The answer puts the real call back before it hands over the key, or that copy would
  // be lost as well.
  const { client } = (peer as any).options.context;
  const { e2eUpdateGroupKey } = client;
  client.e2eUpdateGroupKey = async () => {};
  return () => {
    client.e2eUpdateGroupKey = e2eUpdateGroupKey;
    return peer.provideKeyToUser('eyJrdHkiOiJv');
  };
}

test('a message goes out as cipher, and the other member reads it', async () => {
  const { url, context, rid, peer, as } = await enterRoom();
  expect(await sendMessage(context, { rid, msg: '秘密 123' })).toBe(true);
  // Looks at the request itself: the app's own row holds the readable text, so the database would
  // not show what went out.
  const [{ message }] = (await getCalls(url, 'POST chat.sendMessage')) as unknown as [{ message: string }];
  expect(JSON.stringify(message)).not.toContain('秘密');

  const { messages } = await as<{ messages: MessagePayload[] }>('GET groups.history', { roomId: rid });
  // Has to come after the app's message: the key that the peer needs was made and shared when that
  // was sent.
  await peer.handshake();
  expect(await peer.decrypt(messages[0]!)).toMatchObject({ t: 'e2e', msg: '秘密 123' });
  const rows = await context.database.get('messages').query(Q.where('t', 'e2e')).fetch();
  expect(rows.map(({ msg, e2e }) => [msg, e2e])).toEqual([['秘密 123', 'done']]);

  // Whatever a message says of itself, only what was decrypted here counts as encrypted.
  const [sent] = messages as [MessagePayload];
  const clear = { ...sent, _id: 'clear', msg: '没有加密', e2e: 'done' };
  // Both payloads have t "e2e" and claim to be done. The first is decrypted all the same, or its
  // row would now show the cipher. The second holds no cipher, so it keeps its text but is stored
  // as pending.
  await storeMessages(context, rid, { update: [{ ...sent, e2e: 'done' }, clear] });
  const stored = await context.database.get('messages').query(Q.where('t', 'e2e')).fetch();
  expect(stored.map(({ msg, e2e }) => [msg, e2e])).toEqual([
    ['秘密 123', 'done'],
    ['没有加密', 'pending'],
  ]);
});

test('nothing goes out in clear where this device doesn’t know the room, or has lost it', async () => {
  const { url, context, rid } = await enterRoom();
  const change = async (write: (room: SubscriptionRecord) => SubscriptionRecord) => {
    const room = (await findRoom(context))!;
    await saveBatch(context.database, () => [write(room)]);
  };
  // Hidden and found again: only the user's own record of it comes back.
  const forget = () => change((room) => room.prepareUpdate(() => void (room.encrypted = null)));
  await forget();
  // Fails the lookup once. encryptMessage uses that up and has to refuse, as it can't tell whether
  // the room is encrypted; the sendMessage after it gets a real answer, which also puts the
  // encrypted flag back in the row.
  await disturb(url, { call: 'GET rooms.info', status: 400, body: { success: false }, times: 1 });
  await expect(getEncryption(context).encryptMessage({ rid, msg: '秘密' })).rejects.toMatchObject({
    textKey: 'Encryption_unknown',
  });
  expect(await sendMessage(context, { rid, msg: '秘密 1' })).toBe(true);
  expect((await findRoom(context))!.encrypted).toBe(true);

  // Leaves a message waiting in the database, to be sent again after its room has gone from there.
  await disturb(url, { call: 'POST chat.sendMessage', status: 500, body: {}, times: 1 });
  expect(await sendMessage(context, { rid, msg: '秘密 2' })).toBe(false);
  const [waiting] = await context.database.get('messages').query(Q.where('msg', '秘密 2')).fetch();
  await change((room) => room.prepareDestroyPermanently());
  // An answer that succeeds but doesn't mention encryption. Resending must not take this for a
  // room where clear text is fine.
  await disturb(url, { call: 'GET rooms.info', body: { success: true, room: { _id: rid, t: 'p' } } });
  await resendMessage(context, waiting!);
  // Covers the requests of the whole test, the refused and the repeated ones included.
  expect(JSON.stringify(await getCalls(url, 'POST chat.sendMessage'))).not.toContain('秘密');
});

test('a room stays usable when the app ends before its new key has reached anybody', async () => {
  const { url, context, rid, peer } = await enterRoom();
  const { client } = context;
  const { e2eSetRoomKeyID } = client;
  // The server really gets the key's id, and then the app is told that the call failed. At that
  // point the room has a key that nobody but this device could know, so the app has to hold on to
  // it.
  client.e2eSetRoomKeyID = async (...parameters) => {
    await e2eSetRoomKeyID(...parameters);
    throw new Error('The answer was lost');
  };
  expect(await sendMessage(context, { rid, msg: '第一条' })).toBe(false);
  await until(async () => (await findRoom(context))!.e2eKeyId);
  // Stands for the end of the app and its next start: what is in memory is dropped, and the new
  // start has to find the key in the stored draft.
  getEncryption(context).stop();
  startEncryption(context);
  await until(() => getEncryption(context).isSettled);
  expect(await sendMessage(context, { rid, msg: '第二条' })).toBe(true);
  // One announcement in all: the second message went out with the first key, not with another one
  // made after the restart.
  expect(await getCalls(url, 'POST e2e.setRoomKeyID')).toHaveLength(1);
  await until(async () => {
    await peer.handshake();
    return peer.isReady;
  });
});

test('a logout waits until a new key is in other hands, also when that is refused at first', async () => {
  const { url, context, rid, peer } = await enterRoom();
  // Three refusals outlast the first attempt to share the key. The message itself must not suffer
  // from that, so sendMessage still answers true.
  await disturb(url, { call: 'GET e2e.getUsersOfRoomWithoutKey', status: 500, body: {}, times: 3 });
  expect(await sendMessage(context, { rid, msg: '第一条' })).toBe(true);
  getEncryption(context).stop();
  // After this the peer tries its handshake just once, without until: once handedOver resolves,
  // the copy has to be on the server already.
  await getEncryption(context).handedOver;
  await peer.handshake();
  expect(peer.isReady).toBe(true);
});

test('what came before the room’s key is read when it comes, wherever it is stored', async () => {
  const { url, context, rid, peer, as } = await enterRoom();
  // Must come before the first peer.encrypt, which makes the key and would share it at once.
  const handOverKey = withholdKey(peer);
  const write = async (msg: string, more = {}) =>
    (
      await as<{ message: { _id: string } }>('POST chat.sendMessage', {
        message: { rid, ...(await peer.encrypt({ msg })), ...more },
      })
    ).message._id;
  const room = followRoom(context, rid);
  const tmid = await write('标题');
  // Counts from 1 to 19. With the thread's first message before and the reply after, that makes
  // the 21 rows awaited below.
  for (let count = 1; count < 20; count++) await write(`第 ${count} 条`);
  await write('回复', { tmid });

  const rows = () => context.database.get('messages').query(Q.where('t', 'e2e'), Q.sortBy('ts')).fetch();
  await until(async () => (await rows()).length === 21);
  expect((await rows()).every(({ e2e }) => e2e === 'pending')).toBe(true);
  // Without the key the app can neither encrypt nor fall back to clear text, so the message fails
  // before any request is made.
  expect(await sendMessage(context, { rid, msg: '明文' })).toBe(false);
  expect(await getCalls(url, 'POST chat.sendMessage')).toEqual([]);
  // One request for the key, although 21 unreadable messages have come in and the room is open.
  expect(await getCalls(url, 'method stream-notify-room-users')).toHaveLength(1);

  await handOverKey();
  await until(async () => (await rows()).every(({ e2e }) => e2e === 'done'));
  const reply = (await rows()).find(({ msg }) => msg === '回复')!;
  // The reply shows the title of its thread, which could not be read either when the reply was
  // stored. So decrypting has to update what was derived from other messages too.
  expect([reply.tmid, reply.tmsg]).toEqual([tmid, '标题']);
  const [inThread] = await context.database.get('thread_messages').query().fetch();
  // In this table rid holds the id of the thread's first message, not that of the room.
  expect(inThread).toMatchObject({ msg: '回复', e2e: 'done', rid: tmid });
  // The reply is newer, but the room's last message is the nineteenth: what is written in a thread
  // doesn't count here.
  await until(async () => (await findRoom(context))!.lastMessage?.msg === '第 19 条');
  room.stop();
});

/** Has "demo" make other keys on another device, with the password "elsewhere". */
async function resetElsewhere(url: string, uid: string) {
  // The test vector serves as the other pair of keys. It is opened with the vector's own password
  // and user id, then encoded again for this user's id, as that is what the app will decode it
  // with.
  const privateKey = await decodePrivateKey(vector.private_key, vector.password, vector.userId);
  await act(url, 'demo', 'POST e2e.setUserPublicAndPrivateKeys', {
    public_key: vector.public_key,
    private_key: await encodePrivateKey(privateKey, 'elsewhere', uid),
  });
}

/** The server's copy of the room's key for "demo". */
async function readCopy(url: string, rid: string) {
  // Read from the server and not from the database, since the tests compare the two.
  const { update } = await act<{ update: { rid: string; E2EKey?: string }[] }>(
    url,
    'demo',
    'GET subscriptions.get',
    {},
  );
  return update.find((each) => each.rid === rid)?.E2EKey;
}

test('a copy that opens nothing never takes the place of one that does, however often a member puts it there', async () => {
  const { url, context, rid, uid, peer, as } = await enterRoom();
  const write = async (msg: string) =>
    as('POST chat.sendMessage', { message: { rid, ...(await peer.encrypt({ msg })) } });
  const isRead = (msg: string) => until(async () => (await findRoom(context))!.lastMessage?.msg === msg);
  // The app has to have read something first, so that it holds a key that works when the copy is
  // spoilt.
  await write('第一条');
  await isRead('第一条');
  const good = (await findRoom(context))!.E2EKey;
  const replace = (key: string) => as('POST e2e.updateGroupKey', { uid, rid, key });

  await replace('eyJrdHkiOiJvbm90aGluZw==');
  await until(async () => (await getCalls(url, 'POST e2e.updateGroupKey')).length === 1);
  await until(async () => (await findRoom(context))!.formerE2EKey === null);
  const restored = (await findRoom(context))!.E2EKey;
  // The restored copy holds the same key but is another text, because RSA-OAEP mixes random bytes
  // into each encryption. What counts is that the database and the server agree on it.
  expect([restored, restored === good]).toEqual([await readCopy(url, rid), false]);

  // After the one repair the app lets these stand on the server. If it answered each of them, two
  // clients could overwrite each other's copies without end.
  for (const key of ['a', 'b', 'c']) await replace(key);
  await until(async () => (await findRoom(context))!.E2EKey === 'c');
  // As after a restart, with what is stored.
  getEncryption(context).stop();
  startEncryption(context);
  await until(() => getEncryption(context).isSettled);
  // E2EKey is now "c", which opens nothing, so reading and writing after the restart can't rest on
  // that field.
  await write('第二条');
  await isRead('第二条');
  expect(await sendMessage(context, { rid, msg: '第三条' })).toBe(true);
  // Four replacements went through this call as "second" and aren't counted; the one that is
  // counted is the app's own repair.
  expect(await getCalls(url, 'POST e2e.updateGroupKey')).toHaveLength(1);
});

test.each<{ case: string; isAwayMeanwhile?: boolean; startsBefore?: boolean; isRefused?: boolean }>([
  { case: 'at once' },
  { case: 'after the app has started anew', startsBefore: true },
  { case: 'while the device is offline', isAwayMeanwhile: true },
  { case: 'just before a logout, by a server in trouble', isRefused: true },
])('the only member with the key still has it when removed and let in again $case', async (how) => {
  const { url, context, rid, uid, as } = await enterRoom();
  expect(await sendMessage(context, { rid, msg: '第一条' })).toBe(true);
  // From then on only the server is to have it.
  await until(async () => !(await draftKey(url, rid).read()));
  const { user } = await as<{ user: { _id: string } }>('GET users.info', { username: 'second' });
  // As an owner, "second" is able to remove "demo", who created the room.
  await act(url, 'demo', 'POST groups.addOwner', { roomId: rid, userId: user._id });
  const startAnew = async () => {
    getEncryption(context).stop();
    startEncryption(context);
    await until(() => getEncryption(context).isSettled);
  };

  // Offline before the removal, the device sees neither that nor the return as it happens; it
  // finds the outcome when the connection is back. That is also why the next step doesn't wait for
  // the row to go in this case.
  if (how.isAwayMeanwhile) await turn(url, 'down');
  await as('POST groups.kick', { roomId: rid, userId: uid });
  if (!how.isAwayMeanwhile) await until(async () => !(await findRoom(context)));
  if (how.startsBefore) await startAnew();
  // Set before the user is let in again, as the app tries to put its copy back as soon as it hears
  // of that.
  if (how.isRefused) await disturb(url, { call: 'POST e2e.updateGroupKey', status: 500, body: {}, times: 2 });
  await as('method addUsersToRoom', [{ rid, users: ['demo'] }] as never);
  if (how.isAwayMeanwhile) await turn(url, 'restore');
  if (how.isRefused) {
    // Waits until the key is kept in the new row, then logs out while the server has still to take
    // it. handedOver has to last until it does, so the copy is expected right after, without
    // until.
    await until(async () => (await findRoom(context))?.formerE2EKey);
    getEncryption(context).stop();
    await getEncryption(context).handedOver;
    expect(await readCopy(url, rid)).toBeTruthy();
  }
  await until(() => readCopy(url, rid));
  // Drops what is in memory, so that the old message can be read just with what the server and the
  // database hold.
  await startAnew();

  await until(async () => (await findRoom(context))?.lastMessage?.msg === '第一条');
  expect(await sendMessage(context, { rid, msg: '第二条' })).toBe(true);
  // Still the announcement from the beginning: the room got no second key, which would have left
  // the first message unreadable.
  expect(await getCalls(url, 'POST e2e.setRoomKeyID')).toHaveLength(1);
  await until(async () => (await findRoom(context))!.formerE2EKey === null);
});

test('a device whose user has made other keys elsewhere leaves the server the copy for those', async () => {
  const { url, context, rid, uid, peer, as } = await enterRoom();
  await as('POST chat.sendMessage', { message: { rid, ...(await peer.encrypt({ msg: '秘密' })) } });
  await until(async () => (await findRoom(context))!.lastMessage?.msg === '秘密');
  await resetElsewhere(url, uid);
  // A further fetch of the user's keys is the sign that the app has met a copy it can't open and
  // asks whether its own keys are still the current ones. The count is taken before the peer hands
  // over the copy, or that fetch could be missed.
  const countAsked = async () => (await getCalls(url, 'GET e2e.fetchMyKeys')).length;
  const before = await countAsked();
  await peer.provideKeyToUser('eyJrdHkiOiJv');
  await until(async () => (await countAsked()) > before);
  const copy = await readCopy(url, rid);
  // The copy is stored although this device can't open it yet. It is meant for the new keys, which
  // arrive with the password.
  await until(async () => (await findRoom(context))!.E2EKey === copy);

  startEncryption(context);
  await until(() => state().banner === 'REQUEST_PASSWORD');
  store.dispatch(encryptionDecodeKey('elsewhere'));
  await until(() => state().enabled);
  expect(await sendMessage(context, { rid, msg: '还能写' })).toBe(true);
  expect(await readCopy(url, rid)).toBe(copy);
  // The app had a working room key in memory and could have written over the copy with one for the
  // former keys, which the user's other device could not open.
  expect(await getCalls(url, 'POST e2e.updateGroupKey')).toEqual([]);
});

test.each([
  { case: 'at once' },
  { case: 'after it was offline', isAway: true },
  { case: 'with the password where the server takes none before', isAway: true, isRefused: true },
])(
  'a room’s key that only this device has follows its user to keys that another has made, $case',
  async (how) => {
    const { url, context, rid, uid } = await enterRoom();
    expect(await sendMessage(context, { rid, msg: '只有这里能读' })).toBe(true);
    await until(async () => !(await draftKey(url, rid).read()));
    // Kept for comparison: the server has a copy already, so the mere presence of one would not
    // show that it was made for the new keys.
    const former = await readCopy(url, rid);
    if (how.isAway) await turn(url, 'down');
    // More refusals than the test needs, so the server doesn't get the converted copy before the
    // password is entered.
    if (how.isRefused)
      await disturb(url, { call: 'POST e2e.updateGroupKey', status: 500, body: {}, times: 99 });
    await resetElsewhere(url, uid);
    if (how.isAway) await turn(url, 'restore');
    else startEncryption(context);
    await until(() => state().banner === 'REQUEST_PASSWORD');
    // Either way the room key has been wrapped for the new keys before the password is known, for
    // which their public half is enough. If the server refuses it, the row keeps it in
    // formerE2EKey; otherwise the server's copy must have changed.
    await until(async () =>
      how.isRefused
        ? (await findRoom(context))!.formerE2EKey
        : ![undefined, former].includes(await readCopy(url, rid)),
    );

    store.dispatch(encryptionDecodeKey('elsewhere'));
    await until(() => state().enabled);
    expect(await sendMessage(context, { rid, msg: '还能写' })).toBe(true);
  },
);

test('of a room with a draft nothing else outlasts a forced logout, and it is read again with other keys', async () => {
  const { url, context, rid, uid, peer, as } = await enterRoom();
  await as('POST chat.sendMessage', { message: { rid, ...(await peer.encrypt({ msg: '秘密' })) } });
  await until(async () => (await findRoom(context))!.lastMessage?.msg === '秘密');
  const room = (await findRoom(context))!;
  // The unsent text is what keeps this row when the others are deleted at logout.
  await saveBatch(context.database, () => [room.prepareUpdate(() => void (room.draftMessage = '写了一半'))]);

  store.dispatch(logout(true));
  // The current server is forgotten late enough in the logout to serve as the sign that the
  // database can be looked at.
  await until(async () => !(await PreferenceStore.getStringAsync(CURRENT_SERVER)));
  const left = await getDatabase(url).get('subscriptions').query().fetch();
  // The row stays for its draft, but without the decrypted last message and without the room's
  // key.
  expect(left).toMatchObject([{ draftMessage: '写了一半', lastMessage: undefined, E2EKey: null }]);

  await resetElsewhere(url, uid);
  const again = await logIn(url);
  await until(() => state().banner === 'REQUEST_PASSWORD');
  store.dispatch(encryptionDecodeKey('elsewhere'));
  await until(() => state().enabled);
  // The server's copy was wrapped for the former keys, so the message comes back unreadable until
  // the peer provides one for the new keys.
  await until(async () => (await findRoom(again))!.lastMessage?.e2e === 'pending');
  await peer.provideKeyToUser('eyJrdHkiOiJv');
  await until(async () => (await findRoom(again))!.lastMessage?.msg === '秘密');
  expect((await findRoom(again))!.draftMessage).toBe('写了一半');
});

/** Has timers run five times as fast as the clock, until the answer is called. */
function speedUp() {
  // The real functions are taken before the spies are set; through globalThis the mocks would call
  // themselves without end. A wait of 6000 ms takes 1200. Date isn't touched, so code that
  // compares times still sees the real clock.
  const { setTimeout, setInterval } = globalThis;
  const timers = [
    jest
      .spyOn(globalThis, 'setTimeout')
      .mockImplementation(((run: () => void, wait = 0) => setTimeout(run, wait / 5)) as typeof setTimeout),
    jest
      .spyOn(globalThis, 'setInterval')
      .mockImplementation(((run: () => void, wait = 0) => setInterval(run, wait / 5)) as typeof setInterval),
  ];
  return () => timers.forEach((timer) => timer.mockRestore());
}

test('a missing key is asked for again after a reconnect and while the room is open, until it comes', async () => {
  const { url, context, rid, peer, as } = await enterRoom();
  const handOverKey = withholdKey(peer);
  const countRequests = async () => (await getCalls(url, 'method stream-notify-room-users')).length;
  const slowDown = speedUp();
  await as('POST chat.sendMessage', { message: { rid, ...(await peer.encrypt({ msg: '等钥匙' })) } });
  await until(async () => (await countRequests()) === 1);
  // This timer is sped up as well: six seconds for the app's timers, 1.2 for the test. A room that
  // isn't open causes no further request of this kind in that time.
  await new Promise((resolve) => globalThis.setTimeout(resolve, 6000));
  expect(await countRequests()).toBe(1);

  // Without news of the room, which would have it asked for anyway.
  await disturb(url, { call: 'GET subscriptions.get', status: 500, body: {}, times: 9 });
  await turn(url, 'down');
  await turn(url, 'restore');
  await until(async () => (await countRequests()) === 2);
  await calm(url);

  const room = followRoom(context, rid);
  // Opening the room is the third occasion, after the first unreadable message and the reconnect.
  await until(async () => (await countRequests()) === 3);
  await handOverKey();
  await until(async () => (await findRoom(context))!.lastMessage?.msg === '等钥匙');
  const requests = await countRequests();
  await new Promise((resolve) => globalThis.setTimeout(resolve, 12_000));
  // The room is still open here, so the repeated requests have to end because the key came, not
  // because nobody is looking.
  expect(await countRequests()).toBe(requests);
  room.stop();
  slowDown();
});

test('whoever opens a room where nothing was written with its key asks for that until it comes', async () => {
  const { url, context, rid, peer } = await enterRoom();
  const handOverKey = withholdKey(peer);
  // The cipher is thrown away. The room now has a key id but no message, so nothing unreadable
  // could prompt the app to ask.
  await peer.encrypt({ msg: 'makes the key' });
  await until(async () => (await findRoom(context))!.e2eKeyId);
  const slowDown = speedUp();
  const room = followRoom(context, rid);
  // Reaches three without any message or reconnect, just by the room staying open.
  await until(async () => (await getCalls(url, 'method stream-notify-room-users')).length === 3);
  await handOverKey();
  await until(async () => (await findRoom(context))!.E2EKey);
  expect(await sendMessage(context, { rid, msg: '我也有钥匙了' })).toBe(true);
  room.stop();
  slowDown();
});

test('a missing key is asked for again also while its room isn’t open, and no more once it has come', async () => {
  const { url, context, rid, peer, as } = await enterRoom();
  const handOverKey = withholdKey(peer);
  const countRequests = async () => (await getCalls(url, 'method e2e.requestSubscriptionKeys')).length;
  // Logging in may have caused such requests already, so the test counts from here.
  const before = await countRequests();
  await as('POST chat.sendMessage', { message: { rid, ...(await peer.encrypt({ msg: '等钥匙' })) } });
  const slowDown = speedUp();
  getEncryption(context).stop();
  startEncryption(context);
  await until(async () => (await countRequests()) === before + 2);
  await handOverKey();
  await until(async () => (await findRoom(context))!.lastMessage?.msg === '等钥匙');
  // Forty seconds for the app's timers, eight for the test, in which a repeated request would have
  // shown up.
  await new Promise((resolve) => globalThis.setTimeout(resolve, 40_000));
  expect(await countRequests()).toBe(before + 2);
  slowDown();
});

test('what an encrypted message quotes shows, wherever the quoted one is stored, and stays', async () => {
  const { url, context, rid, peer, as } = await enterRoom();
  const write = async (msg: string) => {
    const message = { rid, ...(await peer.encrypt({ msg })) };
    return (await as<{ message: MessagePayload }>('POST chat.sendMessage', { message })).message;
  };
  // Gives the app the room's key before anything is quoted, so that the test is about quotes and
  // not about waiting for a key.
  await peer.encrypt({ msg: 'makes the key' });
  await until(async () => (await findRoom(context))?.E2EKey);
  const link = (id: string) => `${url}/group/${ROOM}?msg=${id}`;
  const first = await write('被引用的');
  const near = await write(`[ ](${link(first._id)})  看这里`);
  // Links to an id that no message has. Such a quote keeps its link but gets neither text nor
  // author.
  const gone = await write(`[ ](${link('gone')})  没有了`);

  const quotesOf = async ({ _id }: MessagePayload) => {
    const [row] = await context.database.get('messages').query(Q.where('id', _id)).fetch();
    return row?.attachments?.map(({ message_link, text, author_name }) => [message_link, text, author_name]);
  };
  // The quoted message is not stored here, so that it has to be fetched.
  await storeMessages(context, rid, { remove: [first] });
  await storeMessages(context, rid, { update: [near, gone] });
  const quote = [[link(first._id), '被引用的', expect.any(String)]];
  await until(async () => (await quotesOf(near))?.[0]?.[1]);
  expect([await quotesOf(near), await quotesOf(gone)]).toEqual([
    quote,
    [[link('gone'), undefined, undefined]],
  ]);

  // The server sends it again without the quote, and the quoted message is gone.
  await as('POST chat.delete', { roomId: rid, msgId: first._id });
  await storeMessages(context, rid, { update: [near] });
  expect(await quotesOf(near)).toEqual(quote);
});

test('rooms that make their keys at once all keep theirs', async () => {
  const drafts = ['a', 'b', 'c'].map((rid) => ({ rid, draft: draftKey('https://chat.example', rid) }));
  // The rooms share one stored map, and each write reads it, adds its room and stores it whole.
  // Without taking turns, all three could start from the same map, and the last to finish would
  // drop the keys of the other two.
  await Promise.all(drafts.map(({ rid, draft }) => draft.write(`key of ${rid}`)));
  for (const { rid } of drafts) {
    // Reads through a new draftKey, since the one that wrote remembers its value and would give it
    // back even if the stored map had lost it.
    expect(await draftKey('https://chat.example', rid).read()).toBe(`key of ${rid}`);
  }
});

test('a failed start is tried again by itself, and a new connection learns of another password', async () => {
  const url = await openServer();
  await disturb(url, { call: 'GET e2e.fetchMyKeys', status: 503, body: {}, times: 1 });
  const context = await logIn(url);
  // Nothing in the test starts the encryption again after the 503, so it gets here by the app's
  // own retry.
  await until(() => state().enabled);
  expect(state().banner).toBe('SAVE_PASSWORD');

  const { id } = store.getState().login.user;
  const privateKey = await PreferenceStore.getStringAsync(`${url}-${E2E_PRIVATE_KEY}`);
  const [keys] = await publishedBy(url);
  // Publishes the same pair of keys with the private one encoded under another password, as
  // another device of the user would. The keys in use stay valid; just the generated password no
  // longer opens them.
  await context.client.e2eSetUserPublicAndPrivateKeys(
    keys!.public_key!,
    await encodePrivateKey(privateKey!, 'elsewhere', id!),
  );
  await turn(url, 'down');
  await turn(url, 'restore');
  await until(() => !state().banner);
  // The password that the app had offered for saving is deleted along with the banner, while
  // encryption stays on.
  expect([state().enabled, await readGeneratedPassword(url)]).toEqual([true, null]);
});

test('keys are made once, and reach the server as soon as it takes them', async () => {
  const url = await openServer();
  // The first fetch succeeds but says nothing about keys, and the first upload is refused, so the
  // test needs three starts to get through both.
  await disturb(
    url,
    { call: 'GET e2e.fetchMyKeys', status: 200, body: {} },
    { call: 'POST e2e.setUserPublicAndPrivateKeys', status: 500, body: {} },
  );
  const context = await logIn(url);
  const logInAgain = async () => {
    // Waits for the setup in progress to end, so that each start is an attempt of its own.
    await until(() => !getEncryption(context).settingUp);
    startEncryption(context);
  };
  await until(async () => (await getCalls(url, 'GET e2e.fetchMyKeys')).length === 1);
  await until(() => !getEncryption(context).settingUp);
  // What the server had not said was no reason to make any.
  expect([state().enabled, await publishedBy(url)]).toEqual([false, []]);

  await logInAgain();
  await until(async () => (await publishedBy(url)).length === 1);
  await logInAgain();
  await until(() => getEncryption(context).isSettled);
  const [refused, taken] = await publishedBy(url);
  // The pair made before the refused upload was kept and sent again, not replaced.
  expect(refused!.public_key).toBe(taken!.public_key);
  expect(state()).toEqual({ enabled: true, banner: 'SAVE_PASSWORD' });
});

test('keys stay the same where nobody knows whether they have reached the server: they may still do so', async () => {
  const url = await openTestServer();
  const { client } = await logIn(url);
  const { e2eSetUserPublicAndPrivateKeys: upload } = client;
  const sent: string[] = [];
  client.e2eSetUserPublicAndPrivateKeys = async (publicKey, encoded) => {
    // push returns the new length, so the first upload is recorded and fails without reaching the
    // server, and later ones go through. The setting is switched on after this, or the login would
    // have uploaded keys before the call was replaced.
    if (sent.push(publicKey) === 1) throw networkFailure('No answer');
    return upload(publicKey, encoded);
  };
  await changeSettings(url, { E2E_Enable: true });
  await until(() => sent.length === 2);
  expect(sent[1]).toBe(sent[0]);
});

test('another device asks for the password, and takes none but the right one', async () => {
  const url = await openServer();
  let context = await logIn(url);
  await until(() => state().enabled);
  const { id } = store.getState().login.user;
  // Read before the password is changed, as that deletes it. It serves below as a password that
  // was right once and must not be taken any more.
  const generated = (await readGeneratedPassword(url))!;
  const publicKey = await PreferenceStore.getStringAsync(`${url}-${E2E_PUBLIC_KEY}`);
  await changePassword(context, id!, ' 我的密码 ');
  expect([await readGeneratedPassword(url), state()]).toEqual([null, { enabled: true, banner: undefined }]);

  // Removes what this device knows, so the next login is like one on another device.
  await logOutEverywhere();
  context = await logIn(url);
  await until(() => state().banner === 'REQUEST_PASSWORD');
  showAlert.mockClear();
  store.dispatch(encryptionDecodeKey(generated));
  await until(() => showAlert.mock.calls.length);
  expect(showAlert.mock.calls[0]![0]).toMatchObject({ title: '您的加密密码似乎有误' });

  // The spaces belong to the password and have to be given as they were set.
  store.dispatch(encryptionDecodeKey(' 我的密码 '));
  await until(() => state().enabled);
  expect(state().banner).toBeNull();
  // Changing the password encodes the same private key anew; another pair would leave the copies
  // of room keys that were made for this one unreadable.
  expect(await PreferenceStore.getStringAsync(`${url}-${E2E_PUBLIC_KEY}`)).toBe(publicKey);
});
