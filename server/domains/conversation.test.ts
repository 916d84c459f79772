/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, call, connect, start, stop, withPassword } from '../test-client';

// Each test starts the server itself, and this stops it again, even after a failed expectation.
afterEach(stop);

/**
 * The ids and texts expected below are read from this seed, so they have to match those of the
 * server that start() brings up.
 */
const { rooms, users, messages } = findSeed('demo')();
/**
 * An unknown name becomes an empty id, so a misspelt room shows up as a refused call or a failed
 * comparison.
 */
const roomId = (name: string) => rooms.named(name)?._id ?? '';
const userId = (name: string) => users.named(name)?._id ?? '';

/**
 * Sends as the given user and returns the stored message. Fields in `more`, such as `tmid` and
 * `tshow`, are laid over the plain message.
 */
const write = async (as: string, rid: string, msg: string, more = {}) =>
  (await act(as, 'POST chat.sendMessage', { message: { rid, msg, ...more } })).message;
/**
 * Reaches the control calls of the test server, which take no user, and returns the bare body.
 */
const control = async (name: string, body: object) => (await call(`POST /_control/${name}`, body)).body;
const idsOf = (found: { _id: string }[]) => found.map(({ _id }) => _id);

it('hands out a room page by page, from its end, from a moment on and around a message', async () => {
  await start();
  const rid = roomId('mist-launch');
  const all = idsOf(messages.inRoom(rid));
  const loaded: any[] = [];
  // Three pages of 50 cover the room only while the seed keeps it at 150 messages or fewer.
  for (let page = 0; page < 3; page++) {
    // Pages run from new to old, so the last one loaded is the oldest so far, and its time bounds
    // the next page. The first round has none and starts at the end of the room. A bound that
    // included its own message would show up as a duplicate below.
    const latest = loaded.at(-1)?.ts;
    const params = { roomId: rid, count: 50, ...(latest && { latest }) };
    loaded.push(...(await act('demo', 'GET groups.history', params)).messages);
  }
  expect(idsOf(loaded).reverse()).toEqual(all);

  const around = (_id?: string) => act('demo', 'method loadSurroundingMessages', [{ _id, rid }, 50]);
  expect((await around(all[60])).result).toMatchObject({ moreBefore: true, moreAfter: true });
  const first = (await around(all[0])).result;
  expect(first.moreBefore).toBe(false);
  // Of the 50 asked for, half lie on each side. Nothing comes before the first message, so only
  // indexes 0 to 24 return, the message itself among them.
  expect(idsOf(first.messages)).toEqual(all.slice(0, 25));
  const later = await act('demo', 'method loadNextMessages', [rid, first.messages.at(-1).ts, 50]);
  // Continues after index 24 with 50 more, which are indexes 25 to 74.
  expect(idsOf(later.result.messages)).toEqual(all.slice(25, 75));
});

it('tells who comes back what was written, edited and deleted meanwhile', async () => {
  await start();
  const rid = roomId('design');
  const [edited, deleted] = [await write('second', rid, '一'), await write('second', rid, '二')];
  // The pauses on both sides keep `lastUpdate` out of the millisecond of the writes before it and
  // of the changes after it.
  await new Promise((resolve) => setTimeout(resolve, 5));
  const lastUpdate = new Date().toISOString();
  await new Promise((resolve) => setTimeout(resolve, 5));
  // Returns functions, so nothing is sent until update() or delete() is called.
  const change = (as: string, msgId: string) => ({
    update: () => act(as, 'POST chat.update', { roomId: rid, msgId, text: '三 @demo' }),
    delete: () => act(as, 'POST chat.delete', { roomId: rid, msgId }),
  });
  // Both messages were written by "second", so "demo" may neither edit nor delete them.
  await expect(change('demo', edited._id).update()).rejects.toThrow('not-allowed');
  await expect(change('demo', edited._id).delete()).rejects.toThrow('not-allowed');
  await change('second', edited._id).update();
  await change('second', deleted._id).delete();

  const { result } = await act('demo', 'GET chat.syncMessages', { roomId: rid, lastUpdate });
  // The deleted message was also touched after `lastUpdate`, but it must turn up among the deleted
  // ones only.
  expect(result.updated).toHaveLength(1);
  expect(result.updated[0]).toMatchObject({
    _id: edited._id,
    msg: '三 @demo',
    mentions: [{ username: 'demo' }],
    editedBy: { username: 'second' },
  });
  expect(idsOf(result.deleted)).toEqual([deleted._id]);
  const { room } = await act('demo', 'GET rooms.info', { roomId: rid });
  // The deleted message was the newest, so the room has to fall back to the one before it.
  expect(room.lastMessage._id).toBe(edited._id);

  // Taken from the seed because the limits set next are five minutes: this message must be older
  // than that, which one written during the test could not be.
  const old = messages.inRoom(rid).find(({ u }) => u.username === 'demo')?._id ?? '';
  await control('settings', {
    Message_AllowEditing_BlockEditInMinutes: 5,
    Message_AllowDeleting_BlockDeleteInMinutes: 5,
  });
  await expect(change('demo', old).update()).rejects.toThrow('error-message-editing-blocked');
  await expect(change('demo', old).delete()).rejects.toThrow('error-message-deleting-blocked');
});

it('streams messages, deletions and who is typing', async () => {
  await start();
  const rid = roomId('design');
  const client = await connect();
  await client.method('login', withPassword('demo'));
  await client.subscribe('stream-room-messages', rid);
  await client.subscribe('stream-notify-room', `${rid}/typing`);
  await client.subscribe('stream-notify-room', `${rid}/deleteMessage`);
  // Picks the streamed event by its name and returns its arguments.
  const heard = async (event: string) =>
    (await client.find(({ fields }) => fields?.eventName === event)).fields.args;

  await act('second', 'method stream-notify-room', [`${rid}/typing`, '周可', true]);
  expect(await heard(`${rid}/typing`)).toEqual(['周可', true]);
  const typing = (as: string, name: string) =>
    act(as, 'method stream-notify-room', [`${rid}/typing`, name, true]);
  // The same user got through with another name above, so the refusal depends on the name: nobody
  // can be shown typing under a name that is not theirs.
  await expect(typing('second', '林晓舟')).rejects.toThrow('not-allowed');
  // This user is refused because of the room, before the name matters.
  await expect(typing('agent', '苏晴')).rejects.toThrow('error-room-not-found');

  const { _id } = await write('second', rid, '在吗');
  // New messages arrive under the bare room id as event name. On the socket a time is an object
  // with `$date` in milliseconds.
  expect((await heard(rid))[0]).toMatchObject({ _id, ts: { $date: expect.any(Number) } });
  await act('second', 'POST chat.delete', { roomId: rid, msgId: _id });
  expect(await heard(`${rid}/deleteMessage`)).toEqual([{ _id }]);
});

it('keeps threads: their replies, followers and what is unread in them', async () => {
  await start();
  const rid = roomId('design');
  const head = await write('demo', rid, '开个话题');
  await write('second', rid, '回复', { tmid: head._id });
  // With `tshow` the reply stays in the thread and is shown in the room as well.
  const shown = await write('second', rid, '也给大家看', { tmid: head._id, tshow: true });
  expect(shown).toMatchObject({ tmid: head._id, tshow: true });
  const { result } = await act('demo', 'method getThreadMessages', [{ tmid: head._id }]);
  expect(result.map(({ msg }: any) => msg)).toEqual(['开个话题', '回复', '也给大家看']);
  // The author of the head counts among the followers without having replied, and `tcount` counts
  // the two replies without the head.
  expect(result[0]).toMatchObject({ tcount: 2, replies: [userId('demo'), userId('second')] });

  const unread = async () =>
    (await act('demo', 'GET subscriptions.get', {})).update.find((found: any) => found.rid === rid).tunread;
  // Reading the room leaves the thread unread; only readThreads clears it.
  await act('demo', 'POST subscriptions.read', { rid });
  expect(await unread()).toEqual([head._id]);
  await act('demo', 'method readThreads', [head._id]);
  expect(await unread()).toEqual([]);
  await act('demo', 'POST chat.unfollowMessage', { mid: head._id });
  // This is the third reply. As "demo" no longer follows the thread, it must not become unread
  // again.
  await write('second', rid, '还有', { tmid: head._id });
  expect(await unread()).toEqual([]);
  // What happens next may fall into the same millisecond.
  const updatedSince = new Date(Date.now() - 1).toISOString();
  await act('second', 'POST chat.delete', { roomId: rid, msgId: shown._id });
  const changes = await act('demo', 'GET chat.syncThreadsList', { rid, updatedSince });
  // Three replies less the deleted one leave a count of 2. The head is reported as changed
  // although only a reply was removed.
  expect(changes.threads).toMatchObject({
    update: [{ _id: head._id, tcount: 2 }],
    remove: [{ _id: shown._id }],
  });
  const { threads } = await act('demo', 'GET chat.getThreadsList', { rid, text: '话题' });
  expect(threads).toMatchObject([{ _id: head._id, tcount: 2 }]);
});

it('turns links into quotes, for those who may read the message, and into previews', async () => {
  await start();
  const quoted = messages.inRoom(roomId('design'))[0];
  const secret = messages.inRoom(roomId('management'))[0];
  // The path names the design room for either message, so a quote has to be found by the `msg` id
  // alone.
  const link = (id?: string) => `http://localhost:3000/group/design?msg=${id}`;
  const rid = roomId('general');
  // The full stop after the address is Chinese punctuation without a space before it, and must not
  // end up in the link.
  const message = await write('demo', rid, `[ ](${link(quoted?._id)}) 同意，见 https://qimu.example/mist。`);
  expect(message.attachments).toMatchObject([
    { message_link: link(quoted?._id), text: quoted?.msg, author_name: '周可', ts: expect.any(String) },
  ]);
  expect(message.urls).toMatchObject([
    { ignoreParse: true },
    { url: 'https://qimu.example/mist', meta: { ogTitle: expect.any(String) } },
  ]);
  // "demo" has no access to the management room, so the link stays a plain link and no attachment
  // is made.
  expect((await write('demo', rid, `[ ](${link(secret?._id)})`)).attachments).toBeUndefined();
});

it('keeps reactions, pins, and stars that only their owner sees', async () => {
  await start();
  const rid = roomId('lunch');
  const { _id: messageId } = await write('second', rid, '面？');
  const seen = async (as: string) => (await act(as, 'GET chat.getMessage', { msgId: messageId })).message;
  await act('demo', 'POST chat.react', { messageId, emoji: 'yum' });
  // The name with and without colons has to count as one reaction.
  await act('agent', 'POST chat.react', { messageId, emoji: ':yum:' });
  expect((await seen('demo')).reactions).toEqual({ ':yum:': { usernames: ['demo', 'agent'] } });
  // Reacting again with the same emoji takes the reaction back, and the entry disappears with its
  // last user.
  for (const as of ['demo', 'agent']) await act(as, 'POST chat.react', { messageId, emoji: ':yum:' });
  expect((await seen('demo')).reactions).toEqual({});

  await act('demo', 'POST chat.starMessage', { messageId });
  expect((await seen('demo')).starred).toEqual([{ _id: userId('demo') }]);
  // The same message is read by two users: the star is in the answer to its owner and missing from
  // the other.
  expect((await seen('second')).starred).toEqual([]);
  await expect(act('demo', 'POST chat.pinMessage', { messageId })).rejects.toThrow('Not allowed');
  await act('second', 'POST chat.pinMessage', { messageId });
  expect(await seen('demo')).toMatchObject({ pinned: true, pinnedBy: { username: 'second' } });
});

it('lets people into open rooms, with the code where one is needed, and into no others', async () => {
  await start();
  const roomWithCode = roomId('test-lab');
  const { room } = await act('demo', 'GET rooms.info', { roomId: roomWithCode });
  expect(room.joinCodeRequired).toBe(true);
  // The room tells that a code is needed, but the code itself must appear nowhere in the record.
  expect(JSON.stringify(room)).not.toContain('lamp2026');
  const join = (rid: string, joinCode?: string) =>
    act('demo', 'POST channels.join', { roomId: rid, joinCode });
  await expect(join(roomWithCode, 'wrong')).rejects.toThrow('error-code-invalid');
  await expect(join(roomWithCode)).rejects.toThrow('error-code-invalid');
  // Until "demo" has joined, writing fails as if the room did not exist.
  await expect(write('demo', roomWithCode, '?')).rejects.toThrow('error-room-not-found');
  await join(roomWithCode, 'lamp2026');
  await write('demo', roomWithCode, '我来了');
  await expect(act('demo', 'method joinRoom', [roomId('management')])).rejects.toThrow(
    'error-room-not-found',
  );
});

it('fills rooms for measurements', async () => {
  await start();
  const rid = roomId('newcomers');
  const { ids } = await control('burst', { as: 'yezi', rid, count: 200, over: 100 });
  // The total is the 200 messages of the burst plus the 50,000 filled in.
  expect(await control('fill', { rid, count: 50_000 })).toEqual({ total: 50_200 });
  const { messages: latest } = await act('demo', 'GET groups.history', { roomId: rid, count: 201 });
  // Of the 201 newest messages, 200 are the burst. The filled ones must therefore be dated before
  // it, although they were added later, and the oldest of the 201 is the last of them.
  expect(idsOf(latest).reverse().slice(1)).toEqual(ids);
  expect(latest.at(-1).msg).toContain('50000');
});
