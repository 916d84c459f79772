/*
 * Renders single rows with the app's store and a test database, and checks what a reader sees. The
 * first test follows a name: it saves a message and two users, lets the row find its author, then
 * changes that user's record and expects the row to follow. The table of cases after it draws
 * messages with little or no text and checks that exactly one text stands for each. Those rows are
 * prepared but not saved, as the row needs only the record itself.
 */
import { act, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { store } from '@/store';
import { selectServerSuccess } from '@/store/actions/server';
import { setContext } from '@/sync/context';

import { MessageRow } from './MessageRow';

// A string in place of the component gives elements of type `Image`, which `picture` finds in the
// tree by that name.
jest.mock('expo-image', () => ({ Image: 'Image' }));

const server = 'https://people.example';

/**
 * Gives the address of the first image, or undefined while there is none. `toContain` fails on
 * undefined, so `waitFor` goes on asking.
 */
const picture = () =>
  screen.root.findAll(({ type }) => (type as unknown) === 'Image').map(({ props }) => props.source?.uri)[0];

it('shows who wrote a message as they are called now, whoever has the old user name', async () => {
  const database = getDatabase(server);
  setContext({ server, database, client: { headersFor: () => ({}) } } as never);
  store.dispatch(selectServerSuccess(server, '3.13.0'));
  const [messages, users] = [database.get('messages'), database.get('users')];
  // The message carries the user name its author had at the time, `li`. By now user `one` is
  // called `han`, and user `other` has taken `li`. A search by id finds `han`; a search by user
  // name would end at 韩梅, the wrong person.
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
  // Only the user's record is written, not the message's, so the new name can reach the screen
  // only if the row follows its author too.
  await act(() => database.write(() => author.update((row) => void (row.name = '李小雷'))));
  // Screen readers hear it from the message as a whole.
  expect(screen.getByText(/^李/, { includeHiddenElements: true })).toHaveTextContent('李小雷');
  expect(screen.getByLabelText(/^来自李小雷 /)).toBeTruthy();
  // The context outlives a test, so it is cleared before the cases below.
  setContext(undefined);
});

const page = { url: 'https://a.example' };
const section = { type: 'section', text: { type: 'plain_text', text: '周五去哪' } };
const UNSHOWN = '此处无法显示这条消息';

it.each([
  ['a shared place', { msg: '', location: { type: 'Point' } }, UNSHOWN],
  ['blocks of a later kind', { msg: '', blocks: [{ type: 'later' }] }, UNSHOWN],
  ['blocks of a later kind, with a text', { msg: '会议开始', blocks: [{ type: 'later' }] }, '会议开始'],
  ['what an app asks', { msg: '', blocks: [section] }, '周五去哪'],
  ['what an app asks in a thread, in its room', { msg: '', blocks: [section], tmid: 'head' }, '周五去哪'],
  ['a link to a page without words', { msg: '看看', urls: [page] }, '看看'],
])('of %s it shows no name beside nothing', async (_, fields, shown) => {
  const messages = getDatabase(server).get('messages');
  const row = prepareCreate(messages, 'm', (row) => assignFields(row, { ts: new Date(), ...fields }));
  render(
    <Provider store={store}>
      <MessageRow item={row} host={{ user: { id: 'me' }, baseUrl: server }} />
    </Provider>,
  );
  expect(await screen.findAllByText(shown, { includeHiddenElements: true })).toHaveLength(1);
  // `Number` turns the comparison into the expected count: 1 where the placeholder is the text to
  // be shown, 0 elsewhere. 会议开始 beside blocks of an unknown type must therefore stand without the
  // placeholder.
  expect(screen.queryAllByText(UNSHOWN, { includeHiddenElements: true })).toHaveLength(
    Number(shown === UNSHOWN),
  );
  expect(screen.queryByTestId('message-link-preview')).toBeNull();
});
