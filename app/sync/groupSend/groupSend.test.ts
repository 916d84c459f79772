/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, turn, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { networkFailure } from '@/platform/failure';
import { files } from '@/platform/files';

import type { ServerContext } from '../context';
import { type GroupSendRoom, sendFileToRooms, sendTextToRooms } from './groupSend';

type Message = { msg: string; attachments?: { title: string; description?: string }[] };

/**
 * Both are set up once and shared, so messages and files of earlier tests are still in the rooms
 * when later ones run. The order matters: place 0 is "second", 1 is "agent", 2 is "admin".
 */
let context: ServerContext;
let rooms: GroupSendRoom[];

beforeAll(async () => {
  context = await logIn(await openTestServer());
  rooms = await Promise.all(
    ['second', 'agent', 'admin'].map(async (name) => {
      const { room } = await context.client.post<{ room: { _id: string } }>('im.create', { username: name });
      return { rid: room._id, name, t: 'd' as const };
    }),
  );
});
// A delay or refusal left over from one test would otherwise meet the calls of the next.
afterEach(() => calm(context.server));

const upload = (place: number) => `POST rooms.upload/${rooms[place]!.rid}`;
const keep = () => files.keep({ uri: 'content', name: 'sound', type: 'text/plain' });

/**
 * Asks the server, not the local database, so it shows what really arrived.
 */
const newestOf = async ({ rid }: GroupSendRoom) => {
  const { messages } = await act<{ messages: Message[] }>(context.server, 'demo', 'GET im.history', {
    roomId: rid,
    count: 1,
  });
  return messages[0];
};

test('a file goes to one room after another, also past one that refuses it', async () => {
  // The delay holds the first upload long enough to look at the state in between; the 500 makes
  // the second room the one that fails.
  await disturb(context.server, { call: upload(0), delay: 2000 }, { call: upload(1), status: 500 });
  const send = sendFileToRooms(context, rooms, await keep(), '12');
  await until(() => send.read().progress === 25);
  // With the first upload still under way, no call for the second may have gone out: that is what
  // shows the rooms are served in turn.
  expect(await getCalls(context.server, upload(1))).toHaveLength(0);

  await until(() => send.read().successCount + send.read().failed.length === 3);
  expect(send.read()).toMatchObject({ successCount: 2, failed: [rooms[1]] });
  const arrived = { attachments: [expect.objectContaining({ title: 'sound', description: '12' })] };
  expect(await newestOf(rooms[0]!)).toMatchObject(arrived);
  expect(await newestOf(rooms[1]!)).not.toMatchObject(arrived);
  expect(await newestOf(rooms[2]!)).toMatchObject(arrived);
});

test('a text counts as sent where the server took it', async () => {
  await disturb(context.server, { call: 'POST chat.sendMessage', status: 400, body: { success: false } });
  const send = sendTextToRooms(context, rooms, '/shrug 新年快乐');
  // The refusal meets one call, and that is the first room's, since the texts go out in the order
  // of the rooms. The other two are taken, which gives the successCount of 2.
  expect(await send.finished).toEqual([rooms[0]]);
  expect(send.read()).toMatchObject({ successCount: 2, failed: [rooms[0]] });
  expect(await newestOf(rooms[2]!)).toMatchObject({ msg: '/shrug 新年快乐' });
});

test('a text stands in every room from the start, to be sent again should the app end', async () => {
  await disturb(context.server, { call: 'POST chat.sendMessage', delay: 60_000 });
  const send = sendTextToRooms(context, rooms, '明天放假');
  const waiting = context.database
    .get('messages')
    .query(Q.where('msg', '明天放假'), Q.where('status', MessageStatus.TEMP));
  // Three rows wait while the server has answered nothing: sending starts for the rooms together,
  // and only the outcomes are counted one after another.
  await until(async () => (await waiting.fetchCount()) === 3);
  expect(send.read().successCount).toBe(0);
  await calm(context.server);
  expect(await send.finished).toEqual([]);
  expect(await waiting.fetchCount()).toBe(0);
});

test('what the user has begun to write in one of the rooms stays there', async () => {
  const table = context.database.get('subscriptions');
  const { rid } = rooms[0]!;
  // The subscription row is written by hand under the room's id, so that there is a draft which
  // sending could wrongly clear.
  await saveBatch(context.database, () => [
    prepareCreate(table, rid, (room) => Object.assign(room, { rid, t: 'd', draftMessage: '还没写完' })),
  ]);
  const send = sendTextToRooms(context, rooms.slice(0, 1), '新年快乐');
  await until(() => send.read().successCount === 1);
  expect((await table.find(rid)).draftMessage).toBe('还没写完');
});

describe('a line that breaks for a moment', () => {
  // Counts by name on the server, so a file that was uploaded twice shows as 2.
  const countFiles = ({ rid }: GroupSendRoom, name: string) =>
    context.client
      .getFiles(rid, 'd', 0)
      .then((answer) => answer.files.filter((file) => file.name === name).length);

  test('keeps a text from nobody', async () => {
    await turn(context.server, 'down');
    const send = sendTextToRooms(context, rooms, '明天见');
    await new Promise((resolve) => setTimeout(resolve, 1500));
    // A text that waits for the connection is neither sent nor failed. The count stays at 0
    // because the loop is still awaiting the first room.
    expect(send.read()).toMatchObject({ successCount: 0, failed: [] });
    await turn(context.server, 'restore');
    expect(await send.finished).toEqual([]);
    expect(await newestOf(rooms[2]!)).toMatchObject({ msg: '明天见' });
  });

  test('brings no text back that was deleted since', async () => {
    const { client, database, server } = context;
    // Taken before the spy is set, so that the mock reaches the real call directly.
    const { sendMessage } = client;
    // Plays a lost answer: the server takes the message, it is deleted there, and only then does
    // the sender see a network failure. A blind second attempt would bring the message back.
    const sending = jest.spyOn(client, 'sendMessage').mockImplementationOnce(async (message) => {
      await sendMessage(message);
      await act(server, 'demo', 'POST chat.delete', { roomId: message.rid, msgId: message._id });
      throw networkFailure('cut off');
    });
    // The room is not among the failed, although neither the server nor the local table holds the
    // text afterwards.
    expect(await sendTextToRooms(context, rooms.slice(0, 1), '写错了').finished).toEqual([]);
    sending.mockRestore();
    expect(await newestOf(rooms[0]!)).not.toMatchObject({ msg: '写错了' });
    expect(await database.get('messages').query(Q.where('msg', '写错了')).fetchCount()).toBe(0);
  });

  test('keeps a file from nobody, and brings it to nobody twice', async () => {
    const { upload } = files;
    const name = 'cut.txt';
    let count = 0;
    // Replaced by hand, because the outcome depends on the number of the attempt: the first
    // arrives but reports failure, the second fails without arriving, and from the third on the
    // real upload runs.
    files.upload = (request) => {
      const place = ++count;
      if (place > 2) return upload(request);
      const fail = async () => {
        // The first one arrives, and its answer is lost.
        if (place === 1) await upload(request).done;
        throw new Error('Software caused connection abort');
      };
      return { done: fail(), cancel() {} };
    };
    const file = await files.keep({ uri: 'content', name, type: 'text/plain' });
    expect(await sendFileToRooms(context, rooms, file).finished).toEqual([]);
    files.upload = upload;
    // A 2 for the first room would mean that the lost answer led to a second copy, a 0 that a
    // failed attempt was not made good.
    expect(await Promise.all(rooms.map((room) => countFiles(room, name)))).toEqual([1, 1, 1]);
  });
});

test('once stopped, it breaks off the upload and leaves out the rooms that wait', async () => {
  // Earlier tests have uploaded to this room, so the count is compared with what it was before,
  // not with zero.
  const before = (await getCalls(context.server, upload(2))).length;
  await disturb(context.server, { call: upload(1), delay: 60_000 });
  const file = await keep();
  // The spy still calls the real upload; it only records the calls and the transfers they return.
  const transfer = jest.spyOn(files, 'upload');
  const send = sendFileToRooms(context, rooms, file);
  // A second call means that the first room is done with. Its transfer then hangs on the delay of
  // a minute, so stop meets an upload under way.
  await until(() => transfer.mock.calls.length === 2);
  send.stop();
  await expect(transfer.mock.results[1]!.value.done).rejects.toThrow();
  // Leaves the loop time to begin a third upload, should it wrongly go on.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(transfer).toHaveBeenCalledTimes(2);
  expect(await getCalls(context.server, upload(2))).toHaveLength(before);
  // The room whose upload was broken off counts as neither sent nor failed, because the loop ends
  // before it records that outcome. So 1 and an empty list remain of three rooms.
  expect(send.read()).toMatchObject({ successCount: 1, failed: [] });
});
