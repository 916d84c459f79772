/** @jest-environment node */
import { findSeed } from '../seeds';
import { roomId as plannedId } from '../seeds/planting';
import { act, call, connect, signIn, start, stop } from '../test-client';

// Runs after each test, which is why every test calls start for itself and may choose another
// seed.
afterEach(stop);

/**
 * Ids are looked up here and then sent to the started server, so the seed must give a name the
 * same id each time it is built. Changes made during a test don't show in these objects.
 */
const { rooms, users } = findSeed('demo')();
const roomId = (name: string) => rooms.named(name)?._id ?? '';
const userId = (name: string) => users.named(name)?._id ?? '';
/**
 * A direct room's id is its members' ids, sorted and joined with nothing between them, so the
 * order of the names given here makes no difference.
 */
const directId = (...names: string[]) => names.map(userId).sort().join('');

/**
 * Fields in more are spread last, which lets a test fix the message's _id or mark it as encrypted.
 */
const write = (as: string, rid: string, msg: string, more = {}) =>
  act(as, 'POST chat.sendMessage', { message: { rid, msg, ...more } });

/**
 * Gives undefined when the user has no subscription to the room.
 */
const subscriptionOf = async (as: string, rid: string) =>
  (await act(as, 'GET subscriptions.get', {})).update.find((found: any) => found.rid === rid);

describe('a new message', () => {
  it('counts for everyone but its author, until they read it', async () => {
    await start();
    const rid = roomId('design');
    // Both read the room first, so that whatever the seed left unread doesn't enter the counts
    // below.
    await act('demo', 'POST subscriptions.read', { rid });
    await act('second', 'POST subscriptions.read', { rid });
    await write('second', rid, '@demo 看一下');
    await write('second', rid, '还有一张');
    expect(await subscriptionOf('demo', rid)).toMatchObject({ unread: 2, userMentions: 1, alert: true });
    expect(await subscriptionOf('second', rid)).toMatchObject({ unread: 0, alert: false });
    await act('demo', 'POST subscriptions.read', { rid });
    expect(await subscriptionOf('demo', rid)).toMatchObject({ unread: 0, userMentions: 0, alert: false });
    // Marking as unread raises only the alert; the count stays at 0.
    await act('demo', 'POST subscriptions.unread', { roomId: rid });
    expect(await subscriptionOf('demo', rid)).toMatchObject({ unread: 0, alert: true });
  });

  it('reaches connected members at once, brings a hidden room back and is kept once', async () => {
    await start();
    const rid = directId('demo', 'second');
    // The room has to be hidden first, or open: true in the event further down would prove
    // nothing.
    await act('demo', 'POST im.close', { roomId: rid });
    expect((await subscriptionOf('demo', rid)).open).toBe(false);
    const { userId: id, authToken } = await signIn('demo');
    const client = await connect();
    await client.method('login', { resume: authToken });
    // Subscribed before the message is written, since the test waits for the events that this
    // message sets off.
    for (const event of ['subscriptions-changed', 'rooms-changed', 'notification']) {
      await client.subscribe('stream-notify-user', `${id}/${event}`);
    }
    // A fixed id lets the same message be sent a second time below.
    const message = { _id: 'aaaaaaaaaaaaaaaaa' };
    await write('second', rid, '在吗', message);
    const news = async (event: string) =>
      (await client.find(({ fields }) => fields?.eventName === `${id}/${event}`)).fields.args;
    // The changed record is the second argument here and for rooms-changed; a notification carries
    // its content in the first.
    expect((await news('subscriptions-changed'))[1]).toMatchObject({ rid, open: true, alert: true });
    expect((await news('rooms-changed'))[1]).toMatchObject({ _id: rid, lastMessage: { msg: '在吗' } });
    expect((await news('notification'))[0]).toMatchObject({ title: '周可', text: '在吗', payload: { rid } });

    // Repeating a message under the same _id must leave the count where it was.
    const { unread } = await subscriptionOf('demo', rid);
    await write('second', rid, '在吗', message);
    expect((await subscriptionOf('demo', rid)).unread).toBe(unread);
  });

  it('is refused from outsiders, in rooms for announcements and in clear where all is encrypted', async () => {
    await start();
    await expect(write('demo', roomId('management'), '?')).rejects.toThrow('error-room-not-found');
    await expect(write('demo', roomId('notice'), '?')).rejects.toThrow('readonly');
    expect(await write('admin', roomId('notice'), '通知')).toMatchObject({ success: true });
    // The encrypted room belongs to another seed, so the server is started again with that one.
    await stop();
    await start({ seed: 'large' });
    // The rooms looked up above come from the demo seed, so this id is worked out by the seed's
    // own helper.
    const sealed = plannedId('sealed');
    await expect(write('demo', sealed, '?')).rejects.toThrow('encrypted');
    // The same room that refused plain text takes a message with type e2e, and its arrival still
    // alerts the other member.
    await write('second', sealed, 'c2VjcmV0', { t: 'e2e' });
    expect((await subscriptionOf('demo', sealed)).alert).toBe(true);
  });
});

describe('members only', () => {
  it('see a private room, in every list and look-up', async () => {
    await start();
    const rid = roomId('management');
    // The id of a message in the private room, to try reaching the room's content without naming
    // the room.
    const { lastMessage } = rooms.get(rid) ?? {};
    await expect(act('demo', 'GET rooms.info', { roomId: rid })).rejects.toThrow('not-allowed');
    await expect(act('demo', 'GET chat.getMessage', { msgId: lastMessage?._id })).rejects.toThrow();
    const found = [
      await act('demo', 'GET directory', { query: { text: '', type: 'channels' }, count: 0 }),
      await act('demo', 'method spotlight', ['', [], { users: false, rooms: true }]),
      await act('demo', 'GET rooms.list', { roomType: 'channel', count: 0 }),
    ];
    // Searching the serialised answers finds the id at any depth, whatever the shape of each list.
    expect(JSON.stringify(found)).not.toContain(rid);
    const made = await act('demo', 'GET channels.list.by.uid', { userId: rooms.get(rid)?.u._id });
    expect(made.channels).toContainEqual({
      _id: rid,
      t: 'p',
      name: 'management',
      fname: '管理例会',
      usersCount: 5,
    });
  });

  it('hear of it, and no longer once they are removed', async () => {
    await start();
    const rid = roomId('design');
    const { headers, authToken, userId: id } = await signIn('demo');
    const client = await connect();
    await client.method('login', { resume: authToken });
    await client.subscribe('stream-room-messages', rid);
    await client.subscribe('stream-notify-user', `${id}/subscriptions-changed`);
    // Waiting for this message shows that the subscription works, so the silence after the removal
    // means something.
    await write('second', rid, 'before');
    await client.find(({ fields }) => fields?.args?.[0].msg === 'before');

    const since = new Date().toISOString();
    // Changes count only if they are strictly later than since, so a few milliseconds must pass
    // before the next one.
    await new Promise((resolve) => setTimeout(resolve, 5));
    const owner = users.get(rooms.get(rid)?.u._id ?? '')?.username ?? '';
    await act(owner, 'POST groups.kick', { roomId: rid, userId: id });
    await client.find(({ fields }) => fields?.args?.[0] === 'removed' && fields.args[1].rid === rid);
    await write(owner, rid, 'after');
    // Gives the update list exactly one entry: this room changed after since, while the other one
    // may only appear among the removed.
    await write('second', directId('demo', 'second'), 'elsewhere');

    const { body } = await call(`GET subscriptions.get?updatedSince=${since}`, undefined, headers);
    expect(body.update.map((changed: any) => changed.rid)).toEqual([directId('demo', 'second')]);
    expect(body.remove).toEqual([{ _id: expect.any(String), _deletedAt: expect.any(String) }]);
    // The socket is still subscribed to the room, so this shows that each event is checked against
    // membership when it is sent.
    await expect(client.find(({ fields }) => fields?.args?.[0].msg === 'after')).rejects.toThrow();
  });
});

it('opens one conversation for the same people, which the others see once something is said', async () => {
  await start({ seed: 'empty' });
  const create = (as: string, given: object) => act(as, 'POST im.create', given);
  const { room } = await create('demo', { username: 'second' });
  expect(room.rid).toBe(directId('demo', 'second'));
  // The other person's subscription exists from the start but stays closed until the first message
  // opens it.
  expect((await subscriptionOf('second', room.rid)).open).toBe(false);
  await write('demo', room.rid, '你好');
  // A direct room has no title of its own: each side sees the other person's name.
  expect(await subscriptionOf('second', room.rid)).toMatchObject({ open: true, unread: 1, fname: '林晓舟' });
  expect((await create('second', { username: 'demo' })).room._id).toBe(room._id);

  // Whoever creates the conversation is added to the names given, so this is a room of three.
  const group = await create('demo', { usernames: 'second,agent' });
  expect(group.room._id).not.toBe(room._id);
  // The same three people, asked for by another of them, lead to the same room.
  expect((await create('agent', { usernames: 'demo,second' })).room._id).toBe(group.room._id);
  await expect(create('demo', { usernames: 'second,nobody' })).rejects.toThrow('error-invalid-user');
});
