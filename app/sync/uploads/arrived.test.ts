/** @jest-environment node */
import { disturb, logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { files } from '@/platform/files';
import { store } from '@/store';
import { APP_STATE } from '@/store/actionTypes';

import type { ServerContext } from '../context';
import { endArrived, failUnlessSent, retryUpload, sendFileMessage } from '.';
import { loginHeaders, startTransfer } from './transfer';
import { storeUpload } from './uploadRows';

// A page may end while it uploads a file, which then arrives or not; nobody hears the answer.

let context: ServerContext;
let rid: string;

beforeAll(async () => {
  context = await logIn(await openTestServer());
  const subscriptions = context.database.get('subscriptions');
  await until(async () => {
    const [room] = await subscriptions.query(Q.where('name', 'design'), Q.where('t', 'p')).fetch();
    // The assigned id is also the condition: while the room hasn't been stored after the login, it
    // is empty and `until` looks again.
    return (rid = room?.id ?? '');
  });
});

/**
 * The address is the content in these files, so two of the same name have the same size too unless
 * `uri` says otherwise. Name and size are what an arrived file is known by.
 */
const keep = (name: string, uri = name) => files.keep({ uri, name, type: 'text/plain' });

/** As far as the page gets that ends then. */
async function breakOff(name: string, hasArrived: boolean, content?: string) {
  const message = { rid, file: await keep(name, content) };
  await storeUpload(context, message);
  // Goes past `sendFileMessage`, which would settle the row and remove the file on success. So the
  // server has the file while the row still stands, and `isUploadActive` knows nothing of the
  // path.
  if (hasArrived) await startTransfer(context, message, loginHeaders(context), () => {}).done;
  return message.file;
}

const findRows = () => context.database.get('uploads').query().fetch();
const count = async (name: string) =>
  (await context.client.getFiles(rid, 'p', 0)).files.filter((file) => file.name === name).length;

/** The next page opens the room, and its user sends again whatever has failed. */
async function goOn() {
  // Has to come before the retries: it ends the rows whose file has arrived and marks the others
  // as failed, and `retryUpload` passes over a row that isn't marked.
  await Promise.all((await findRows()).map((row) => failUnlessSent(context, row)));
  const failed = await findRows();
  const outcomes = await Promise.all(failed.map((row) => retryUpload(context, row)));
  expect(await findRows()).toEqual([]);
  return outcomes.length;
}

test('what has arrived is not shown as failed, and what has not is', async () => {
  const { path } = await breakOff('arrived.txt', true);
  await breakOff('lost.txt', false);
  // Only lost.txt was left to send again. The empty address below shows that the kept file of the
  // other went with its row.
  expect(await goOn()).toBe(1);
  expect(files.uri(path)).toBe('');
  expect([await count('arrived.txt'), await count('lost.txt')]).toEqual([1, 1]);
});

test('a file that arrives settles one upload only', async () => {
  await breakOff('twice.txt', true);
  await breakOff('twice.txt', false);
  // Both rows fit the one file on the server, but only one may claim it. The other is sent again,
  // which makes two files.
  expect(await goOn()).toBe(1);
  expect(await count('twice.txt')).toBe(2);
});

test.each(['before', 'while'])(
  'one that was sent %s another was on its way is not that other',
  async (when) => {
    const name = `sent ${when}.txt`;
    const send = async () => sendFileMessage(context, { rid, file: await keep(name) });
    // This one is older than the start of the broken upload, and `findSent` passes over it for
    // that. The one sent below is newer and fits in name and size, but its own answer has already
    // settled it.
    if (when === 'before') await send();
    await breakOff(name, false);
    if (when === 'while') await send();
    expect(await goOn()).toBe(1);
    expect(await count(name)).toBe(2);
  },
);

test('a file of that name with another content is another', async () => {
  await breakOff('report.txt', false);
  // 18 characters against the 10 of the first, whose content is its name: the sizes differ, so
  // this is no match.
  await startTransfer(
    context,
    { rid, file: await keep('report.txt', 'longer than before') },
    loginHeaders(context),
    () => {},
  ).done;
  expect(await goOn()).toBe(1);
  expect(await count('report.txt')).toBe(2);
});

test('while nobody can tell whether it has arrived, it is not sent again', async () => {
  await breakOff('unknown.txt', true);
  const [row] = await findRows();
  // One refusal for the question in `failUnlessSent` and one for that in `retryUpload`. The third,
  // by `endArrived`, is answered.
  await disturb(context.server, { call: 'GET groups.files', status: 503, times: 2 });
  await failUnlessSent(context, row!);
  // The row is known already, so the list of files is asked before anything is sent. As that
  // fails, the attempt ends there, and no second copy can come about.
  expect(await retryUpload(context, row!)).toBe('failed');
  expect(await findRows()).toMatchObject([{ error: true }]);
  await endArrived(context, rid);
  expect(await findRows()).toEqual([]);
  expect(await count('unknown.txt')).toBe(1);
});

describe('an upload that breaks off', () => {
  const { upload } = files;
  const move = (type: string) => store.dispatch({ type } as never);
  afterEach(() => {
    files.upload = upload;
    move(APP_STATE.FOREGROUND);
  });

  /** Breaks off so many uploads, before or after the server has the file. Answers how many were tried. */
  function interrupt(times: number, hasArrived: boolean) {
    let attempts = 0;
    files.upload = (request) => {
      // Counts those that go through as well, so a failure followed by a success makes 2.
      if (++attempts > times) return upload(request);
      const fail = async () => {
        // Waits for the whole upload, so that the server surely has the file when the error comes.
        if (hasArrived) await upload(request).done;
        throw new Error('Software caused connection abort');
      };
      return { done: fail(), cancel() {} };
    };
    return () => attempts;
  }

  // On the return the server's files are looked through first. With the file there, the one
  // attempt was enough; without it a second follows, and that is the last, so two failures end as
  // failed.
  test.each([
    ['goes out again', 1, false, { outcome: 'sent', attempts: 2, messages: 1 }],
    ['is not sent twice', 1, true, { outcome: 'sent', attempts: 1, messages: 1 }],
    ['fails with the next', 2, false, { outcome: 'failed', attempts: 2, messages: 0 }],
  ])('while its user is in another app %s on the return', async (name, times, hasArrived, expected) => {
    const countAttempts = interrupt(times, hasArrived);
    move(APP_STATE.BACKGROUND);
    const outcome = sendFileMessage(context, { rid, file: await keep(name) });
    await until(() => countAttempts() === 1);
    // Time enough for the failure to be dealt with. The row must not show it yet, as the outcome
    // is open until the user is back.
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(await findRows()).toMatchObject([{ name, error: false }]);
    move(APP_STATE.FOREGROUND);
    expect({ outcome: await outcome, attempts: countAttempts(), messages: await count(name) }).toEqual(
      expected,
    );
    // The last case leaves a failed row behind. Sent by the real `upload`, it is gone before the
    // next test.
    files.upload = upload;
    await goOn();
  });

  test('before its user has failed at once', async () => {
    const countAttempts = interrupt(1, false);
    // Nobody was away, so there is no return to wait for and no second attempt.
    expect(await sendFileMessage(context, { rid, file: await keep('in front') })).toBe('failed');
    expect(countAttempts()).toBe(1);
  });
});
