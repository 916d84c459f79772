/*
 * Checks what goRoom passes to the room screen and which way it opens it. Navigation is replaced
 * by a spy, so the tests read the route and its params from the recorded calls.
 */
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { setMasterDetail } from '@/store/actions/app';

import { goRoom } from './goRoom';

const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
const person = {
  t: 'd',
  search: true,
  username: 'li.lei',
  fname: '李雷',
  backKey: 'ProfileView' as const,
};

// This clears the recorded calls but keeps the empty implementation, so navigation stays replaced
// in each test.
beforeEach(() => jest.clearAllMocks());

// A missing room id and one equal to the user name both mark a person, so either way the rid is
// dropped.
it.each([undefined, 'li.lei'])('opens at once for a person whose room id is %s', async (rid) => {
  await goRoom({ item: { ...person, rid } });
  const params = { rid: undefined, t: 'd', name: '李雷', backKey: 'ProfileView' };
  const room = expect.objectContaining({ username: 'li.lei' });
  expect(navigate.mock.calls).toEqual([['RoomView', expect.objectContaining({ ...params, room })]]);
});

it('opens a known conversation', async () => {
  // The item has its own backKey, 'ProfileView'; the option is spread later and wins.
  await goRoom({ item: { ...person, rid: 'r1' }, backKey: 'SettingsView', jumpToMessageId: 'm1' });
  const params = { rid: 'r1', backKey: 'SettingsView', jumpToMessageId: 'm1' };
  expect(navigate).toHaveBeenCalledWith('RoomView', expect.objectContaining(params));
});

it('lets a screen open the room its own way, except beside the rooms list', async () => {
  const push = jest.fn();
  await goRoom({ item: { rid: 'r1', t: 'c', name: 'news' }, navigationMethod: push });
  expect(push).toHaveBeenCalledTimes(1);
  store.dispatch(setMasterDetail(true));
  // The count of pushes stays at one, as this second call goes through navigation instead.
  await goRoom({ item: { rid: 'r1', t: 'c' }, navigationMethod: push });
  expect(push).toHaveBeenCalledTimes(1);
  expect(navigate).toHaveBeenCalledTimes(1);
});
