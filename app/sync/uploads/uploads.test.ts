/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { saveBatch } from '@/database';
import { files } from '@/platform/files';
import { runInOnePage } from '@/platform/onePage';

import type { ServerContext } from '../context';
import { findUnsent } from '../session/findUnsent';
import { forgetSession } from '../session/forgetServer';
import { cancelUpload, failUnlessSent, isUploadActive, removeUpload, retryUpload, sendFileMessage } from '.';
import { makeProgressWriter } from './progressWriter';

type Sent = {
  attachments: { title: string; description?: string }[];
  tmid?: string;
  file?: { type: string };
};

/**
 * `enter` sets all three anew when a test logs in again. The helpers below read them at each call,
 * and so follow the latest session.
 */
let context: ServerContext;
let rid: string;
let family: 'channels' | 'groups';

/**
 * The subscription may not be synced yet when the login is through. An empty `rid` is falsy and
 * keeps `until` asking. The room's type then picks the history call: 'c' gives `channels.history`,
 * anything else `groups.history`.
 */
async function enter(url: string) {
  context = await logIn(url);
  const subscriptions = context.database.get('subscriptions');
  await until(async () => {
    const [room] = await subscriptions.query(Q.where('name', 'design')).fetch();
    rid = room?.id ?? '';
    family = room?.t === 'c' ? 'channels' : 'groups';
    return rid;
  });
}

beforeAll(async () => enter(await openTestServer()));

const rows = () => context.database.get('uploads').query().fetch();

/**
 * Asks the server and not the local database, so it proves what really arrived. The newest comes
 * first, which is why tests take element 0 as the file just sent. Plain messages, such as the head
 * of a thread, are dropped.
 */
const sentFiles = async () => {
  const history = await context.client.get<{ messages: Sent[] }>(`${family}.history`, {
    roomId: rid,
    count: 50,
  });
  return history.messages.filter(({ file }) => file);
};

const keep = (name: string) => files.keep({ uri: `content of ${name}`, name, type: 'text/plain' });

test('a file arrives with its caption, and nothing of it stays behind', async () => {
  const file = await keep('100%.txt');
  expect(await sendFileMessage(context, { rid, file, description: '说明' })).toBe('sent');
  const [message] = await sentFiles();
  expect(message).toMatchObject({ attachments: [{ title: '100%.txt', description: '说明' }] });
  expect(await rows()).toEqual([]);
  expect(files.uri(file.path)).toBe('');
  expect(isUploadActive(file.path)).toBe(true);
});

test('a refused file can be sent again, once, to its thread', async () => {
  // The room keeps the files of earlier tests, so the test compares with this count and not with a
  // fixed number.
  const before = (await sentFiles()).length;
  const { message } = await context.client.post<{ message: { _id: string } }>('chat.sendMessage', {
    message: { rid, msg: 'head' },
  });
  const upload = jest.spyOn(files, 'upload');
  const file = await keep('thread.txt');
  const body = { success: false, errorType: 'error-invalid-file-type' };
  // With `times: 1` the first upload alone is refused, and the retry below gets through.
  await disturb(context.server, { call: `POST rooms.upload/${rid}`, status: 400, body, times: 1 });
  const sending = { rid, tmid: message._id, file, duration: 3 };
  expect(await sendFileMessage(context, sending)).toBe('failed');
  const [row] = await rows();
  // The status of 400 makes `readConfirmation` throw a `Refusal` with the status and the parsed
  // body, and the row keeps both. The thread and the duration have to be stored as well, since the
  // retry is given nothing but the row.
  expect(row).toMatchObject({
    error: true,
    tmid: message._id,
    duration: 3,
    refusal: { status: 400, data: body },
  });

  // Both start before either has ended. One sends the file, the other answers undefined without
  // sending, so the room gains one message and not two.
  const outcomes = await Promise.all([retryUpload(context, row!), retryUpload(context, row!)]);
  expect(outcomes).toEqual(['sent', undefined]);
  // The duration goes out as text, 3 as '3'. There is no `description` key, because a null caption
  // spreads nothing into the fields.
  expect(upload.mock.lastCall![0].fields).toEqual({ duration: '3', tmid: message._id });
  const sent = await sentFiles();
  expect(sent).toHaveLength(before + 1);
  expect(await rows()).toEqual([]);
  upload.mockRestore();
});

// Both answers come with status 200, so the body has to decide. The page fails to parse and counts
// as a network failure; `success: false` counts as a refusal. Either way the row stays, marked
// with an error, to be sent again.
test.each([
  ['the page of a network that wants a login', '<html>请登录</html>'],
  ['a refusal', { success: false }],
])('a file is kept as failed when the answer is %s', async (_name, body) => {
  const file = await keep('portal.txt');
  await disturb(context.server, { call: `POST rooms.upload/${rid}`, status: 200, body: body as never });
  expect(await sendFileMessage(context, { rid, file })).toBe('failed');
  const [row] = await rows();
  expect(row).toMatchObject({ path: file.path, error: true });
  expect(await retryUpload(context, row!)).toBe('sent');
  expect((await sentFiles())[0]).toMatchObject({ attachments: [{ title: 'portal.txt' }] });
});

test('a file has arrived also where the server only answers with its message', async () => {
  const file = await keep('terse.txt');
  // The body has neither `success` nor `message`. `readConfirmation` rejects a `success` that is
  // exactly false, so a missing one passes.
  await disturb(context.server, { call: `POST rooms.upload/${rid}`, status: 200, body: {}, times: 1 });
  expect(await sendFileMessage(context, { rid, file })).toBe('sent');
  expect(await rows()).toEqual([]);
});

test('a file outlasts the loss of its room, which it still names, and goes once its user is back', async () => {
  const { server, database } = context;
  const asOwner = <Answer>(call: string, params: object) => act<Answer>(server, 'second', call, params);
  const { channel } = await asOwner<{ channel: { _id: string } }>('POST channels.create', {
    name: 'menu',
    members: ['demo'],
  });
  const { user } = await asOwner<{ user: { _id: string } }>('GET users.info', { username: 'demo' });
  // Counts the local subscription, 1 or 0, so `until` waits for the sync to bring the change and
  // not merely for the server to make it.
  const isMember = () => database.get('subscriptions').query(Q.where('id', channel._id)).fetchCount();
  await until(isMember);
  await disturb(server, { call: `POST rooms.upload/${channel._id}`, status: 400, body: {}, times: 1 });
  await sendFileMessage(context, { rid: channel._id, file: await keep('menu.txt') });
  await asOwner('POST channels.kick', { roomId: channel._id, userId: user._id });
  await until(async () => !(await isMember()));
  // The subscription is gone by now. The name can still be told because `storeUpload` copied the
  // room's title into the row while the user was a member.
  expect(await findUnsent(context)).toEqual([{ text: 'menu.txt', roomName: 'menu' }]);

  await asOwner('method addUsersToRoom', [{ rid: channel._id, users: ['demo'] }]);
  await until(isMember);
  const [row] = await rows();
  expect(await retryUpload(context, row!)).toBe('sent');
});

test('a cancelled file leaves no row and no message', async () => {
  const before = (await sentFiles()).length;
  const file = await keep('cancelled.txt');
  await disturb(context.server, { call: `POST rooms.upload/${rid}`, delay: 60_000, times: 1 });
  const outcome = sendFileMessage(context, { rid, file });
  // Progress in the row shows that the transfer has begun. The cancel therefore has to stop a
  // running upload, not just give up a turn in the queue.
  await until(async () => (await rows())[0]?.progress === 25);
  await cancelUpload(context, { id: file.path });
  expect(await outcome).toBe('cancelled');
  expect(await rows()).toEqual([]);
  expect(await sentFiles()).toHaveLength(before);
});

test('a file cancelled just as it is sent again leaves nothing either', async () => {
  const file = await keep('again.txt');
  await disturb(context.server, { call: `POST rooms.upload/${rid}`, status: 500, times: 1 });
  await sendFileMessage(context, { rid, file });
  // Not awaited, so that the cancel comes while the second sending is still starting. The row left
  // by the failed first one must go too.
  const outcome = sendFileMessage(context, { rid, file });
  await cancelUpload(context, { id: file.path });
  expect(await outcome).toBe('cancelled');
  expect(await rows()).toHaveLength(0);
});

test('a leftover of an earlier run is removed but not cancelled; its row serves another room', async () => {
  const { path, ...file } = await keep('leftover.txt');
  const uploads = context.database.get('uploads');
  // Written straight into the database, so the row exists while nothing in this page is sending
  // the file, as after a restart.
  await saveBatch(context.database, () => [
    uploads.prepareCreate((row) => {
      row._raw.id = path;
      row.subscription.id = 'another room';
      Object.assign(row, { path, size: 1, progress: 80, error: true, tmid: 'old thread' });
    }),
  ]);
  await cancelUpload(context, { id: path });
  expect(await rows()).toHaveLength(1);

  // The upload has to fail here, since a sent file's row is deleted and there would be nothing
  // left to look at.
  await disturb(context.server, { call: `POST rooms.upload/${rid}`, status: 500, times: 1 });
  await sendFileMessage(context, { rid, file: { path, ...file } });
  const [row] = await rows();
  // The row is found by the file's path and written over: the room is replaced, and 'old thread'
  // becomes null because the new message names no thread.
  expect(row).toMatchObject({ name: 'leftover.txt', tmid: null, subscription: { id: rid } });
  await removeUpload(context, row!);
  expect(await rows()).toEqual([]);
});

test("another page's upload fails only with that page, and is not sent again beside it", async () => {
  const upload = jest.spyOn(files, 'upload');
  const uploads = context.database.get('uploads');
  await saveBatch(context.database, () => [
    uploads.prepareCreate((row) => {
      row._raw.id = 'shared.txt';
      Object.assign(row, { path: 'shared.txt', size: 1, progress: 80, error: false });
    }),
  ]);
  const [row] = await rows();
  let end = () => {};
  // Plays the other page: it holds 'shared.txt' until `end` is called. Meanwhile the retry gives
  // up with undefined, and `failUnlessSent` has to wait.
  const other = runInOnePage('shared.txt', () => new Promise<void>((resolve) => (end = resolve)));
  expect(await retryUpload(context, row!)).toBeUndefined();
  expect(upload).not.toHaveBeenCalled();

  const failing = failUnlessSent(context, row!);
  const failed = () => uploads.query(Q.where('error', true)).fetchCount();
  // Gives `failUnlessSent` time to mark the row too early, which the count of 0 would then
  // disprove.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(await failed()).toBe(0);
  end();
  await Promise.all([other, failing]);
  expect(await failed()).toBe(1);
  // The tests share one database, and the later ones expect to find no rows but their own.
  await removeUpload(context, row!);
  upload.mockRestore();
});

test('a file that cannot be stored is not sent', async () => {
  const upload = jest.spyOn(files, 'upload');
  // The next write alone fails, and that is the one that stores the row. The row comes before the
  // transfer, so the error reaches the caller and nothing is uploaded.
  const write = jest.spyOn(context.database, 'write').mockRejectedValueOnce(new Error('disk full'));
  await expect(sendFileMessage(context, { rid, file: await keep('lost.txt') })).rejects.toThrow('disk full');
  expect(upload).not.toHaveBeenCalled();
  write.mockRestore();
  upload.mockRestore();
});

test('many reports of progress make few writes, and none after the end', async () => {
  const write = jest.spyOn(context.database, 'write');
  const progress = makeProgressWriter(context, 'no row');
  for (let percent = 1; percent <= 100; percent += 1) progress.report(percent);
  await until(() => write.mock.calls.length > 0);
  progress.stop();
  progress.report(33);
  // Leaves time for a write that was still pending at `stop`, or one caused by the late report of
  // 33, to show up in the count.
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(write.mock.calls.length).toBeLessThanOrEqual(2);
  write.mockRestore();
});

// The last column lists the `error` flags of the rows left at the end: none once the file has
// arrived, one failed row after the 401.
test.each([
  ['arrives', {}, []],
  ['is refused', { status: 401, body: {} }, [true]],
])(
  'a file that %s after the server has ended the session leaves no upload for ever',
  async (_name, answer, left) => {
    const { server } = context;
    const call = `POST rooms.upload/${rid}`;
    // Earlier tests have uploaded to this room too, so a new call shows only as a rise in the
    // count.
    const before = (await getCalls(server, call)).length;
    await disturb(server, { call, delay: 60_000, times: 1, ...answer });
    const outcome = sendFileMessage(context, { rid, file: await keep('slow.txt') });
    // The request has to be at the server before the session ends, or there would be no upload
    // under way to outlast it.
    await until(async () => (await getCalls(server, call)).length > before);
    await forgetSession(server);
    await enter(server);
    // The new session sees the row as still under way, since the transfer begun in the old one has
    // not ended.
    expect((await rows()).map(({ error }) => error)).toEqual([false]);
    await calm(server);
    // This outcome belongs to the old session's call. It can still change the row that the new
    // session reads, because `updateUpload` and `deleteUpload` look up the database by server and
    // don't use the one in the old context.
    await outcome;
    expect((await rows()).map(({ error }) => error)).toEqual(left);
  },
);
