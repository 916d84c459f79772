/*
 * Renders avatars with a real store and the local database, then reads the addresses off the
 * images drawn. The first test follows stored picture versions from the initial read to a later
 * change, the second the choice between emoji and picture.
 */
import { act, render, screen, waitFor } from '@testing-library/react-native';
import { View } from 'react-native';
import { Provider } from 'react-redux';

import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { selectServerSuccess } from '@/store/actions/server';
import { addSettings } from '@/store/actions/settings';
import { createStore } from '@/store/createStore';

import { Avatar } from './Avatar';

// A string as component becomes a host element of that type, which is how `shownAddresses` finds
// the pictures and reads their props.
jest.mock('expo-image', () => ({ Image: 'Image' }));

const server = 'https://a.example';
const database = getDatabase(server);
const users = database.get('users');

/**
 * Lists addresses in the order drawn. A picture whose version is still being read counts as
 * undefined and is not left out.
 */
const shownAddresses = () =>
  screen.root.findAll(({ type }) => (type as unknown) === 'Image').map(({ props }) => props.source?.uri);

it('loads a picture once its version is known, and anew when it changes', async () => {
  // There is no record for "carol", so her address is expected to come without a version.
  await saveBatch(database, () =>
    ['alice', 'bob'].map((name) =>
      prepareCreate(users, name, (user) => assignFields(user, { username: name, avatarETag: `${name}1` })),
    ),
  );
  const { store } = createStore();
  store.dispatch(selectServerSuccess(server, '3.13.0'));
  // The avatar takes this setting as true when it is absent, so it has to be set to false
  // explicitly.
  store.dispatch(addSettings({ Accounts_AvatarBlockUnauthenticatedAccess: false }));
  // Spied on only after the records are saved, so that the count below covers what the avatars
  // cause.
  const fetch = jest.spyOn(database.adapter.underlyingAdapter, 'query');
  render(
    <Provider store={store}>
      <View>
        {['alice', 'bob', 'carol'].map((name) => (
          <Avatar key={name} text={name} />
        ))}
      </View>
    </Provider>,
  );
  const address = (name: string, tag = '') => `${server}/avatar/${name}?format=png&size=25${tag}`;
  // Checked right after rendering, before the read of the versions has answered.
  expect(shownAddresses()).toEqual([undefined, undefined, undefined]);
  await waitFor(() =>
    expect(shownAddresses()).toEqual([
      address('alice', '&etag=alice1'),
      address('bob', '&etag=bob1'),
      address('carol'),
    ]),
  );
  // One query serves all three avatars, not one each.
  expect(fetch).toHaveBeenCalledTimes(1);

  const alice = await users.find('alice');
  // Goes through the model, so the avatar must notice the change to the record by itself.
  await act(() => database.write(() => alice.update((user) => void (user.avatarETag = 'alice2'))));
  expect(shownAddresses()[0]).toBe(address('alice', '&etag=alice2'));
});

it('shows the picture where nobody knows the emoji that was to stand in its place', () => {
  const { store } = createStore();
  store.dispatch(selectServerSuccess(server, '3.13.0'));
  render(
    <Provider store={store}>
      <View>
        <Avatar text="alice" emoji=":smile:" />
        <Avatar text="alice" emoji=":no_such_emoji:" />
      </View>
    </Provider>,
  );
  // The known emoji takes the place of its picture, so one image is left, that of the second
  // avatar.
  expect(shownAddresses()).toHaveLength(1);
  expect(screen.queryByText(':no_such_emoji:')).toBeNull();
});
