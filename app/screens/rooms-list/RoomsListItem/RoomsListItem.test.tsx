import { act, render, screen } from '@testing-library/react-native';
import { Profiler } from 'react';
import { Provider } from 'react-redux';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { setLanguage } from '@/i18n';
import { setActiveUsers } from '@/store/actions/activeUsers';
import { connectSuccess, disconnect } from '@/store/actions/connect';
import { loginSuccess } from '@/store/actions/login';
import { createStore } from '@/store/createStore';
import { getUserPresence } from '@/sync/streams/presence';

import { RoomsListItem } from '.';

jest.mock('@/sync/streams/presence', () => ({ getUserPresence: jest.fn() }));

const database = getDatabase('https://a.example');
const rooms = database.get('subscriptions');
const open = jest.fn();

it('draws anew only the row whose room changed, and asks for the presence of people', async () => {
  await saveBatch(database, () => [
    prepareCreate(rooms, 'c', (room) => assignFields(room, { rid: 'c', t: 'c', name: 'news' })),
    prepareCreate(rooms, 'd', (room) =>
      assignFields(room, { rid: 'd', t: 'd', name: 'alice', uids: ['me', 'alice-id'] }),
    ),
    prepareCreate(rooms, 'g', (room) =>
      assignFields(room, { rid: 'g', t: 'd', usernames: ['me', 'a', 'b'], uids: ['me', 'a-id', 'b-id'] }),
    ),
  ]);
  const records = await rooms.query().fetch();
  const { store } = createStore();
  store.dispatch(loginSuccess({ id: 'me', username: 'me', token: 't' }));
  store.dispatch(connectSuccess());

  const drawn: string[] = [];
  render(
    <Provider store={store}>
      {records.map((room) => (
        <Profiler key={room.id} id={room.id} onRender={(id) => drawn.push(id)}>
          <RoomsListItem item={room} showLastMessage onPress={open} />
        </Profiler>
      ))}
    </Provider>,
  );
  expect(jest.mocked(getUserPresence).mock.calls).toEqual([['alice-id']]);

  drawn.length = 0;
  const news = await rooms.find('c');
  await act(() => database.write(() => news.update((room) => void (room.unread = 7))));
  expect(screen.getByText('7')).toBeTruthy();
  expect(drawn).toEqual(['c']);

  drawn.length = 0;
  act(() => void store.dispatch(setActiveUsers({ 'alice-id': { status: 'online' }, other: {} })));
  expect(drawn).toEqual(['d']);

  act(() => void store.dispatch(disconnect()));
  act(() => void store.dispatch(connectSuccess()));
  expect(getUserPresence).toHaveBeenCalledTimes(2);
});

it.each([
  [{ unread: 1, tunread: ['a', 'b'] }, '灯会, 1 通知'],
  [{ tunread: ['a', 'b'], tunreadUser: ['b'] }, '灯会, 2 通知, 您被提及了'],
  [{ alert: true }, '灯会, 未读'],
  [{ alert: true, hideUnreadStatus: true }, '灯会'],
])('a room with %j sounds as unread as it looks', (news, label) => {
  const room = { rid: 'l', t: 'c', name: '灯会', ...news };
  render(
    <Provider store={createStore().store}>
      <RoomsListItem item={room} onPress={open} />
    </Provider>,
  );
  expect(screen.getByLabelText(label)).toBeTruthy();
});

it('says "yesterday" once the day is over', () => {
  jest.useFakeTimers({ now: new Date(2024, 4, 16, 23, 59, 30) });
  setLanguage('zh-CN');
  const { store } = createStore();
  const room = { rid: 'n', t: 'c', name: 'night', roomUpdatedAt: new Date(2024, 4, 16, 9, 5) };
  render(
    <Provider store={store}>
      <RoomsListItem item={room} showLastMessage onPress={open} />
    </Provider>,
  );
  expect(screen.getByText('09:05')).toBeTruthy();
  act(() => void jest.advanceTimersByTime(60_000));
  expect(screen.getByText('昨天')).toBeTruthy();
  jest.useRealTimers();
});

it('tells the time anew for whoever has travelled to another time zone', () => {
  jest.useFakeTimers({ now: new Date(2024, 4, 16, 12) });
  const { store } = createStore();
  const room = { rid: 't', t: 'c', name: 'travel', roomUpdatedAt: new Date(2024, 4, 16, 9, 5) };
  render(
    <Provider store={store}>
      <RoomsListItem item={room} showLastMessage onPress={open} />
    </Provider>,
  );
  expect(screen.getByText('09:05')).toBeTruthy();
  const zone = [
    jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-765),
    jest.spyOn(Date.prototype, 'getHours').mockReturnValue(3),
  ];
  act(() => void jest.advanceTimersByTime(60_000));
  expect(screen.getByText('03:05')).toBeTruthy();
  zone.forEach((spy) => spy.mockRestore());
  jest.useRealTimers();
});
