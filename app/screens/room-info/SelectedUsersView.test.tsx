/*
 * Runs the people picker on a database filled with conversations and on the app's own store, with
 * the server's search and the alert mocked. It checks who ends up chosen, when a further person is
 * refused and whether the header has a button. Context and login are set while the module loads,
 * because the screen takes both at its first render. The tests share the store, so they rely on
 * the screen emptying the choice when it unmounts.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import * as alert from '@/platform/alert';
import { store } from '@/store';
import { loginSuccess } from '@/store/actions/login';
import { setContext } from '@/sync/context';

import { SelectedUsersView } from './SelectedUsersView';

const database = getDatabase('https://people.example');
const spotlight = jest.fn();
setContext({ client: { spotlight }, database } as never);
store.dispatch(loginSuccess({ id: 'me', username: 'me', name: '我' } as never));
const showAlert = jest.spyOn(alert, 'showAlert').mockReturnValue(0);

beforeAll(async () => {
  const table = database.get('subscriptions');
  const rooms = [...['a', 'b', 'c'].map((name) => ({ name, t: 'd' })), { name: 'channel', t: 'c' }];
  // Has the type `d` like a conversation of two, but three usernames: the query finds it, and the
  // screen has to leave it out.
  const group = { name: 'group', t: 'd', usernames: ['a', 'b', 'me'] };
  await saveBatch(database, () =>
    [...rooms, group].map((room) => prepareCreate(table, room.name, (row) => Object.assign(row, room))),
  );
});

// The list draws its rows in batches, by timers that would go off between two steps of a test.
beforeEach(() => jest.useFakeTimers({ doNotFake: ['setImmediate'] }));

/** The database answers in its own time, which the timers of a test don't move. */
async function appears(testID: string) {
  // Each round runs the waiting fake timers, then lets real work go on through `setImmediate`,
  // which is left unfaked for this. The loop has no limit of its own; a row that doesn't come ends
  // in Jest's timeout.
  while (!screen.queryByTestId(testID)) {
    await act(async () => {
      jest.runOnlyPendingTimers();
      await new Promise((resolve) => setImmediate(resolve));
    });
  }
}

async function open(params: object) {
  const setOptions = jest.fn();
  const props: any = { navigation: { setOptions }, route: { params: { nextAction() {}, ...params } } };
  render(
    <Provider store={store}>
      <SelectedUsersView {...props} />
    </Provider>,
  );
  await appears('select-users-view-item-a');
  return { hasButton: () => Boolean(setOptions.mock.lastCall[0].headerRight()) };
}
const press = (...names: string[]) =>
  names.forEach((name) => fireEvent.press(screen.getByTestId(`select-users-view-item-${name}`)));
const getChosen = () => store.getState().selectedUsers.users.map(({ name }) => name);

it('gathers people, and forgets them when it closes', async () => {
  const { hasButton } = await open({});
  expect(hasButton()).toBe(true);
  expect(screen.queryByTestId('select-users-view-item-group')).toBeNull();
  press('a', 'b', 'a', 'c');
  expect(getChosen()).toEqual(['b', 'c']);
  screen.unmount();
  expect(getChosen()).toEqual([]);
});

// With room for 3, `me` takes the first place, so a and b fill the group and c is refused; taking
// a back makes room for c. With 2 it is no group: `me` isn't added, the number doesn't limit the
// choice, and no button shows.
it.each([
  { maxUsers: 3, presses: ['a', 'b', 'c'], chosen: ['me', 'a', 'b'], refused: 1, button: true },
  { maxUsers: 3, presses: ['a', 'b', 'a', 'c'], chosen: ['me', 'b', 'c'], refused: 0, button: true },
  { maxUsers: 2, presses: ['a', 'b', 'c'], chosen: ['a', 'b', 'c'], refused: 0, button: false },
])('with room for $maxUsers, pressing $presses chooses $chosen', async (test) => {
  showAlert.mockClear();
  const { hasButton } = await open(test);
  press(...test.presses);
  expect(getChosen()).toEqual(test.chosen);
  expect(showAlert).toHaveBeenCalledTimes(test.refused);
  expect(hasButton()).toBe(test.button);
});

it('knows a person again whom the server found, and ends a search with its text', async () => {
  spotlight.mockResolvedValue({ users: [{ _id: 'u1', username: 'xy', name: '小雨' }], rooms: [] });
  await open({});
  const type = (text: string) => fireEvent.changeText(screen.getByTestId('select-users-view-search'), text);
  type('xy');
  await appears('select-users-view-item-小雨');
  // The row's test id carries the display name, while the store gets the username `xy`. The second
  // press takes the person back only if both presses yield the same username.
  press('小雨');
  expect(getChosen()).toEqual(['xy']);
  press('小雨');
  expect(getChosen()).toEqual([]);
  type('');
  expect(screen.getByTestId('select-users-view-item-a')).toBeTruthy();
});
