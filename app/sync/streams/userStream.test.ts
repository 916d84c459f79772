import { waitFor } from '@testing-library/react-native';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';

import type { ServerContext } from '../context';
import { startUserStream } from './userStream';

jest.mock('../context', () => ({ ...jest.requireActual('../context'), isCurrent: () => true }));

it('puts what an app says below all messages, also where the clock is slow', async () => {
  const database = getDatabase('https://a.example');
  const messages = database.get('messages');
  const ts = new Date(Date.now() + 3600_000);
  await saveBatch(database, () => [
    prepareCreate(messages, 'last', (row) => {
      row.subscription.id = 'room';
      assignFields(row, { msg: '/help', ts });
    }),
  ]);
  let hear: (message: object) => void = () => {};
  const client = {
    onStreamData: (name: string, listener: typeof hear) => {
      if (name === 'stream-notify-user') hear = listener;
    },
    subscribeNotifyUser: () => Promise.resolve(),
  };
  startUserStream({ client, database } as unknown as ServerContext);
  hear({ msg: 'changed', fields: { eventName: 'me/message', args: [{ rid: 'room', msg: '请选择' }] } });
  await waitFor(async () => expect(await messages.query().fetchCount()).toBe(2));
  const answer = (await messages.query().fetch()).find(({ msg }) => msg === '请选择')!;
  expect(+answer.ts).toBeGreaterThan(+ts);
});
