/** @jest-environment node */
import { act, disturb, logIn, openTestServer, until } from '../testSession';

import { files } from '@/platform/files';

import type { ServerContext } from '../context';
import { cancelUpload, sendFileMessage } from '.';

/**
 * Both tests share this login and room, so files sent by the first are still in the history that
 * the second reads. That is why each looks at the tail of the list alone.
 */
let context: ServerContext;
let rid: string;

beforeAll(async () => {
  context = await logIn(await openTestServer());
  const { room } = await context.client.post<{ room: { _id: string } }>('im.create', { username: 'second' });
  rid = room._id;
});

const rows = () => context.database.get('uploads').query().fetch();

/** The next uploads, in the order in which they reach the server. */
const answer = (...rules: object[]) =>
  disturb(context.server, ...rules.map((rule) => ({ call: `POST rooms.upload/${rid}`, times: 1, ...rule })));

/**
 * The outcome is wrapped in an object because an async function that returned the bare promise
 * would wait for the whole upload. As it is, awaiting `send` waits for the kept copy alone.
 */
async function send(name: string, type = 'text/plain', description?: string) {
  const file = await files.keep({ uri: name, name, type });
  return { id: file.path, outcome: sendFileMessage(context, { rid, file, description }) };
}

async function arrived() {
  type Answer = { messages: { file?: { name: string } }[] };
  const { messages } = await act<Answer>(context.server, 'demo', 'GET im.history', {
    roomId: rid,
    count: 50,
  });
  return messages.flatMap(({ file }) => file?.name ?? []).reverse();
}

test('pages arrive in the order in which they were chosen, and all are shown from the start', async () => {
  // If the pages went side by side, the second, with no delay, would overtake the first, held for
  // 500 ms.
  await answer({ delay: 500 }, { delay: 0 }, { delay: 200 }, { delay: 0 });
  const pages = ['1', '2', '3', '4', '5', '6'];
  const sent = await Promise.all(pages.map((page) => send(page)));
  await until(async () => (await rows()).length === pages.length);
  await Promise.all(sent.map(({ outcome }) => outcome));
  expect((await arrived()).slice(-pages.length)).toEqual(pages);
});

test('a file that fails or is cancelled lets the next one go, and a voice message waits for none', async () => {
  await answer({ delay: 60_000 });
  const [stuck, waiting] = [await send('stuck'), await send('waiting')];
  const [refused, last] = [await send('refused'), await send('last')];
  await until(async () => (await rows()).length === 4);
  // Digits as the description of an audio file make `isVoice` true, so this takes a turn of its
  // own kind and passes 'stuck'.
  const voice = await send('voice', 'audio/mp4', '3');
  expect(await voice.outcome).toBe('sent');

  await cancelUpload(context, waiting);
  expect(await waiting.outcome).toBe('cancelled');
  // Set before 'stuck' gives up its turn: 'waiting' has left the queue, so 'refused' is the next
  // to reach the server and meets the 500.
  await answer({ status: 500 });
  await cancelUpload(context, stuck);
  expect(await Promise.all([stuck, refused, last].map(({ outcome }) => outcome))).toEqual([
    'cancelled',
    'failed',
    'sent',
  ]);
  expect((await arrived()).slice(-2)).toEqual(['voice', 'last']);
  expect(await rows()).toMatchObject([{ name: 'refused', error: true }]);
});
