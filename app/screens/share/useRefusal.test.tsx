/*
 * Checks that a caption outlasts the times when its room takes no messages. A real database row is
 * changed under a mounted preview, and the hook has to notice each change by itself, as nothing is
 * rendered anew from outside. The cases run one after another on the same preview, so each has to
 * open the room again for the next.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { TextInput } from 'react-native';
import { Provider } from 'react-redux';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { endTimers } from '@/lib/testTimers';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { type ServerContext, setContext } from '@/sync/context';

import { ShareFrame } from './ShareFrame';
import type { ShareRoom } from './types';
import { useRefusal } from './useRefusal';

const database = getDatabase('https://chat.example');
const rooms = database.get('subscriptions');
setContext({
  server: 'https://chat.example',
  database,
  client: { stopAsking() {} },
} as unknown as ServerContext);

afterAll(endTimers);

const rid = 'dev';
/**
 * Serves both for the first setup and to bring the room back under the same id after it was
 * destroyed.
 */
const enter = async () => {
  await saveBatch(database, () => [
    prepareCreate(rooms, rid, (row) => Object.assign(row, { rid, t: 'p', name: 'dev' })),
  ]);
  return rooms.find(rid);
};

function Preview({ room }: { room: ShareRoom }) {
  return (
    <ShareFrame refusal={useRefusal({ rid, room })}>
      <TextInput testID="caption" />
    </ShareFrame>
  );
}

test('what was written to a file waits while its room takes none, and says why', async () => {
  // The name has to be the one in the `muted` list below, or that case would not close the room.
  store.dispatch(setUser({ id: 'me', username: 'demo', roles: [] }));
  const room = await enter();
  render(
    <Provider store={store}>
      <Preview room={room} />
    </Provider>,
  );
  const caption = screen.getByTestId('caption');
  fireEvent.changeText(caption, '第三季度');

  const change = (fields: object) =>
    database.write(
      async () => void (await (await rooms.find(rid)).update((row) => Object.assign(row, fields))),
    );
  // Removes the row altogether, as opposed to changing a field: the hook must cope with a record
  // that is gone and later replaced by a new one.
  const lose = () => database.write(async () => (await rooms.find(rid)).destroyPermanently());
  for (const [closes, words, opens] of [
    [() => change({ ro: true }), '该房间为只读', () => change({ ro: false })],
    [() => change({ muted: ['demo'] }), '该房间为只读', () => change({ muted: [] })],
    [lose, '您已不在 dev 中', enter],
  ] as const) {
    await act(async () => void (await closes()));
    await screen.findByText(words);
    // The field is still mounted, but under `display: none`, which these queries pass over.
    expect(screen.queryByTestId('caption')).toBeNull();
    await act(async () => void (await opens()));
    // toBe compares identity: a field that had been unmounted and created again would be another
    // instance, without the text.
    await waitFor(() => expect(screen.getByTestId('caption')).toBe(caption));
    expect(screen.queryByText(words)).toBeNull();
  }
});
