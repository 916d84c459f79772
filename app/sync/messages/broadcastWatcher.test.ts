/*
 * Checks, with navigation mocked, that a reply to a broadcast goes to the room list first and then
 * to a direct room with the author, taking the message and its room along.
 */
import { NavigationService } from '@/navigation/NavigationService';
import { store, watch } from '@/store';
import { replyBroadcast } from '@/store/actions/messages';

import { broadcastWatcher } from './broadcastWatcher';

test('a broadcast is answered in private, to its author', () => {
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation(() => {});
  const watcher = watch(broadcastWatcher);
  const message = { id: 'm', u: { _id: 'a', username: 'admin' } };
  const messageRoom = { rid: 'r', t: 'c', name: 'news' };
  store.dispatch(replyBroadcast(message, messageRoom));
  watcher.cancel();
  // Nothing is awaited after the dispatch, so both navigations have to happen within it.
  expect(navigate.mock.calls[0]).toEqual(['RoomsListView']);
  const room = expect.objectContaining({ username: 'admin' });
  expect(navigate.mock.calls[1]).toEqual([
    'RoomView',
    expect.objectContaining({ t: 'd', message, messageRoom, room }),
  ]);
});
