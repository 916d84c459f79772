/*
 * Checks that a search in an encrypted room reads the local database and never asks the server.
 * Rows that differ in text, type, decryption state or room are stored, and only two may be found.
 */
import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';
import { findMessages } from './findMessages';

const database = getDatabase('http://finding');
const searchMessages = jest.fn();
const context = { database, client: { onStreamData() {}, searchMessages } } as unknown as ServerContext;

/**
 * The place in the list becomes the time, so `plain` is written at 1 and `readable` at 2, and the
 * later one must come first.
 */
const storeMessage = ([id, fields]: [string, object], index: number) =>
  prepareCreate(database.get('messages'), id, (row) => {
    row.subscription.id = 'secret';
    Object.assign(row, { ts: new Date(index + 1), status: MessageStatus.SENT, ...fields });
  });

it('searches an encrypted room on this device alone, in what it can read', async () => {
  await saveBatch(database, () => [
    prepareCreate(database.get('subscriptions'), 'secret', (row) => {
      Object.assign(row, { rid: 'secret', encrypted: true });
    }),
    ...(
      [
        ['plain', { msg: 'a.b' }],
        ['readable', { msg: 'see a-b here', t: 'e2e', e2e: 'done' }],
        ['unreadable', { msg: 'a+b', t: 'e2e', e2e: 'pending' }],
        ['marker', { msg: 'a.b', t: 'load_more' }],
        ['unlike', { msg: 'ab' }],
      ] as [string, object][]
    ).map(storeMessage),
    prepareCreate(database.get('messages'), 'other', (row) => {
      // As the newest row with a matching text, it would head the result if the search left its
      // room.
      row.subscription.id = 'other';
      Object.assign(row, { ts: new Date(9), msg: 'a.b', status: MessageStatus.SENT });
    }),
  ]);
  const found = await findMessages(context, 'secret', 'a.b');
  expect(found.map(({ id }) => id)).toEqual(['readable', 'plain']);
  expect(searchMessages).not.toHaveBeenCalled();
});
