/** @jest-environment node */
import { logIn, openTestServer, until } from '../testSession';

import { prepareCreate, saveBatch } from '@/database';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { replyBroadcast } from '@/store/actions/messages';

test('a broadcast is answered in private, also where a channel has its author’s name', async () => {
  const { database } = await logIn(await openTestServer());
  await until(() => !store.getState().rooms.isFetching);
  const table = database.get('subscriptions');
  await saveBatch(database, () => [
    prepareCreate(table, 'channel', (row) => Object.assign(row, { t: 'c', name: 'admin' })),
  ]);
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation(() => {});
  const message = { id: 'm', u: { _id: 'a', username: 'admin' } };
  store.dispatch(replyBroadcast(message));
  await until(() => navigate.mock.calls.length === 2);
  expect(navigate.mock.calls[0]).toEqual(['RoomsListView']);
  expect(navigate.mock.calls[1]).toEqual(['RoomView', expect.objectContaining({ t: 'd', message })]);
  expect(navigate.mock.calls[1]![1]).not.toMatchObject({ rid: 'channel' });
});
