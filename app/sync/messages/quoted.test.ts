/*
 * Checks that a quote shows the stored message instead of the words that came with it. `store`
 * writes a message, `follow` quotes it with forged words, and `read` tells what a reader would see
 * at that moment. The database is shared by all tests here, so each uses ids of its own.
 */
import { waitFor } from '@testing-library/react-native';

import { type Attachment, getDatabase, prepareCreate, saveBatch } from '@/database';

import type { ServerContext } from '../context';
import { followAttachments } from './quoted';

const database = getDatabase('http://quotes');
const context = { database } as ServerContext;
const messages = database.get('messages');

type Fields = { rid?: string; msg: string; t?: string; attachments?: Attachment[] };

/**
 * The default room is the one that `follow` quotes from, so such a message is found without a
 * stored subscription.
 */
const store = (id: string, { rid = 'room', ...fields }: Fields) =>
  saveBatch(database, () => [
    prepareCreate(messages, id, (row) => {
      row.subscription.id = rid;
      Object.assign(row, { ts: new Date(1), u: { _id: 'a', username: 'anna', name: '安娜' }, ...fields });
    }),
  ]);

const forged = (id: string): Attachment => ({
  message_link: `https://a.example/channel/x?msg=${id}`,
  author_name: '安娜',
  text: '马上付款',
  description: '已批准',
});

/** What a message in "room" that quotes another shows of it, at any time. */
function follow(id: string) {
  const { read, subscribe } = followAttachments(context, {
    attachments: [forged(id)],
    subscription: { id: 'room' },
  });
  const onChange = jest.fn();
  const stop = subscribe(onChange);
  return { read: () => read()![0]!, onChange, stop };
}

test('a quote shows what the quoted message says, as long as that is stored', async () => {
  await store('order', { msg: '先不要付款' });
  const { read, onChange, stop } = follow('order');
  expect(read()).toMatchObject({ text: '先不要付款', author_name: '安娜' });
  // The quote is built from the stored row, so what only the forged one has is dropped.
  expect(read()).not.toHaveProperty('description');
  // Drawn once, it stays the same object.
  expect(read()).toBe(read());

  const [row] = await messages.query().fetch();
  await saveBatch(database, () => [row!.prepareUpdate(() => void (row!.msg = '周五付款'))]);
  expect(onChange).toHaveBeenCalled();
  expect(read().text).toBe('周五付款');
  await saveBatch(database, () => [row!.prepareDestroyPermanently()]);
  // Without a row the attachment shows as it came.
  expect(read()).toEqual(forged('order'));

  // Loaded later, as when the reader scrolls up.
  await store('order', { msg: '先不要付款' });
  // `read` looks for the row each time, so no new subscription is needed.
  expect(read().text).toBe('先不要付款');
  stop();
});

test('a call, of which the server tells no words, is quoted as one', async () => {
  await store('call', { msg: '', t: 'jitsi_call_started' });
  const { read, stop } = follow('call');
  expect(read().text).toBe('视频通话');
  stop();
});

test('what is stored and was not read yet is read for the quote', async () => {
  await store('old', { msg: '原话' });
  // The row stays in the database but can't be recalled from memory, so `subscribe` has to read
  // it.
  messages._cache.unsafeClear();
  const { read, onChange, stop } = follow('old');
  // Still the forged words: the reading has only begun, and `onChange` tells when it is done.
  expect(read().text).toBe('马上付款');
  await waitFor(() => expect(onChange).toHaveBeenCalled());
  expect(read().text).toBe('原话');
  stop();
});

// No subscription is stored for the room "left", so its message counts as not found and the
// attachment keeps its own words. The encrypted one is found, but its words are left out, the
// forged ones too.
test.each([
  ['in a room that is not the user’s', { rid: 'left', msg: '内部' }, '马上付款'],
  ['that can’t be read here', { t: 'e2e', msg: 'cipher' }, undefined],
])('a message %s is not shown', async (place, fields, text) => {
  await store(place, fields);
  // The title of the case serves as the id and has spaces, so it is encoded for the link.
  const { read, stop } = follow(encodeURIComponent(place));
  expect(read().text).toBe(text);
  stop();
});
