import { act, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { store } from '@/store';
import { selectServerSuccess } from '@/store/actions/server';
import { setContext } from '@/sync/context';

import { MessageRow } from './MessageRow';

jest.mock('expo-image', () => ({ Image: 'Image' }));

const server = 'https://people.example';

const picture = () =>
  screen.root.findAll(({ type }) => (type as unknown) === 'Image').map(({ props }) => props.source?.uri)[0];

it('shows who wrote a message as they are called now, whoever has the old user name', async () => {
  const database = getDatabase(server);
  setContext({ server, database, client: { headersFor: () => ({}) } } as never);
  store.dispatch(selectServerSuccess(server, '3.13.0'));
  const [messages, users] = [database.get('messages'), database.get('users')];
  const u = { _id: 'one', username: 'li', name: '李雷' };
  await saveBatch(database, () => [
    prepareCreate(messages, 'm', (row) =>
      assignFields(row, { msg: '通知', ts: new Date(), _updatedAt: new Date(), status: 0, u }),
    ),
    prepareCreate(users, 'one', (row) => assignFields(row, { username: 'han', name: '李雷' })),
    prepareCreate(users, 'other', (row) => assignFields(row, { username: 'li', name: '韩梅' })),
  ]);
  const host = { user: { id: 'me' }, baseUrl: server };
  render(
    <Provider store={store}>
      <MessageRow item={await messages.find('m')} host={host} />
    </Provider>,
  );
  await waitFor(() => expect(picture()).toContain('/avatar/han?'));

  const author = await users.find('one');
  await act(() => database.write(() => author.update((row) => void (row.name = '李小雷'))));
  expect(screen.getByText('李小雷')).toBeTruthy();
  expect(screen.queryByText('李雷')).toBeNull();
  setContext(undefined);
});
