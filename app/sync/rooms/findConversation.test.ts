import { getDatabase, prepareCreate, saveBatch, type SubscriptionRecord } from '@/database';

import { findConversation } from './findConversation';

test('only a conversation of two is one with that person, whatever else has their name', async () => {
  const database = getDatabase('https://conversations.example');
  const table = database.get('subscriptions');
  const store = (id: string, fields: Partial<SubscriptionRecord>) =>
    saveBatch(database, () => [
      prepareCreate(table, id, (row) => Object.assign(row, { name: 'han.mei', ...fields })),
    ]);
  await store('channel', { t: 'c' });
  await store('group', { t: 'd', usernames: ['han.mei', 'li.lei', 'me'] });

  const createDirectMessage = jest.fn().mockResolvedValue({ room: { _id: 'new', rid: 'new', t: 'd' } });
  const find = () =>
    findConversation({ database, client: { createDirectMessage } } as never, {
      username: 'han.mei',
      name: '韩梅',
    });
  expect(await find()).toEqual({ _id: 'new', rid: 'new', t: 'd', name: 'han.mei', fname: '韩梅' });

  await store('both', { t: 'd', usernames: ['han.mei', 'me'] });
  expect(await find()).toMatchObject({ id: 'both' });
  expect(createDirectMessage).toHaveBeenCalledTimes(1);
});
