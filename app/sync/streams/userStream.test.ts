/*
 * Follows what an app tells this user alone from the socket message to the rows it becomes.
 * `listen` starts the user stream on a stub client and a database of the test's own name, and
 * catches the listener that the stream registers. `say` then plays the server by calling that
 * listener. Storing goes on after `say` has returned, so each test waits for the row count before
 * it reads anything.
 */
import { waitFor } from '@testing-library/react-native';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';

import type { ServerContext } from '../context';
import { removePrivateAnswer } from '../messages';
import { startUserStream } from './userStream';

// No context is set here, and the stream drops messages for one that isn't current.
jest.mock('../context', () => ({ ...jest.requireActual('../context'), isCurrent: () => true }));

function listen(name: string) {
  const database = getDatabase(`https://${name}.example`);
  let hear: (message: object) => void = () => {};
  const client = {
    onStreamData: (name: string, listener: typeof hear) => {
      // The stream registers for "login" and "back" in the same way, and the last of these would
      // otherwise take the place of `hear`.
      if (name === 'stream-notify-user') hear = listener;
    },
    subscribeNotifyUser: async () => [],
  };
  const context = { client, database } as unknown as ServerContext;
  startUserStream(context);
  const say = (answer: object) =>
    hear({ msg: 'changed', fields: { eventName: 'me/message', args: [{ rid: 'room', ...answer }] } });
  return { context, database, say };
}

it('puts what an app says below all messages, also where the clock is slow', async () => {
  const { database, say } = listen('clock');
  const messages = database.get('messages');
  // An hour ahead of this device: an answer dated by the device's clock alone would stand above
  // it.
  const ts = new Date(Date.now() + 3600_000);
  await saveBatch(database, () => [
    prepareCreate(messages, 'last', (row) => {
      row.subscription.id = 'room';
      assignFields(row, { msg: '/help', ts });
    }),
  ]);
  say({ msg: '请选择' });
  await waitFor(async () => expect(await messages.query().fetchCount()).toBe(2));
  const answer = (await messages.query().fetch()).find(({ msg }) => msg === '请选择')!;
  expect(+answer.ts).toBeGreaterThan(+ts);
});

it('files what an app says in a thread there, until the user removes it', async () => {
  const { context, database, say } = listen('thread');
  const replies = database.get('thread_messages').query();
  const blocks = [{ type: 'actions' }];
  say({ tmid: 'head', blocks });
  await waitFor(async () => expect(await replies.fetchCount()).toBe(1));
  const [reply] = await replies.fetch();
  // In the thread's table `rid` holds the thread's id, and the room is found through
  // `subscription`.
  expect(reply).toMatchObject({ rid: 'head', subscription: { id: 'room' }, blocks });
  // Else it would stand in the room as well.
  expect(await database.get('messages').find(reply!.id)).toMatchObject({ tmid: 'head' });

  await removePrivateAnswer(context, reply!);
  expect(await replies.fetchCount()).toBe(0);
  expect(await database.get('messages').query().fetchCount()).toBe(0);
});
