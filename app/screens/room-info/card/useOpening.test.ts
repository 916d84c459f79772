/*
 * Tests useOpening and openAbove together, over a fake navigation whose stack has the card on top.
 * One test follows where a found room leads, the other what happens when the place on screen
 * changes during the lookup.
 */
import { act, renderHook } from '@testing-library/react-native';

import { NavigationService } from '@/navigation/NavigationService';
import { setContext } from '@/sync/context';

import { openAbove, useOpening } from './useOpening';

const navigation = { isFocused: jest.fn(), getState: jest.fn(), pop: jest.fn(), push: jest.fn() };
const findPlace = jest.spyOn(NavigationService, 'findPlace');
const onFailure = jest.fn();
const room = { rid: 'r1', t: 'c', name: '读书会' };

beforeEach(() => {
  jest.resetAllMocks();
  setContext({} as never);
  navigation.isFocused.mockReturnValue(true);
  navigation.getState.mockReturnValue({
    index: 3,
    routes: [
      { name: 'RoomsListView' },
      { name: 'RoomView', params: { rid: 'r2' } },
      { name: 'RoomView', params: { rid: 'r2', tmid: 'm1' } },
      { name: 'RoomInfoView', params: { rid: 'r2' } },
    ],
  });
});

const open = (find: () => object) => {
  const { result } = renderHook(() => useOpening(navigation, (item) => openAbove(navigation as never, item)));
  return act(() => result.current.openRoom(find, onFailure));
};

it('opens a room under its title, or returns to it where it is open below', async () => {
  await open(() => room);
  expect(navigation.push).toHaveBeenCalledWith(
    'RoomView',
    expect.objectContaining({ rid: 'r1', name: '读书会' }),
  );
  await open(() => ({ rid: 'r2' }));
  // The stack holds r2 at index 1 and again at index 2 with a tmid. The second is passed over, so
  // from index 3 the way back is 3 - 1 = 2 steps.
  expect(navigation.pop).toHaveBeenCalledWith(2);
  expect(navigation.push).toHaveBeenCalledTimes(1);
});

it('opens and tells nothing once the user has left the screen', async () => {
  const leave = () => findPlace.mockReturnValue('elsewhere');
  await open(async () => {
    // Leaving has to happen inside the lookup, after openRoom has begun to watch the screen.
    leave();
    return room;
  });
  // Puts the user back, so that the failing lookup starts from the screen as well.
  findPlace.mockReturnValue('here');
  await open(async () => {
    leave();
    throw new Error('refused');
  });
  expect(navigation.push).not.toHaveBeenCalled();
  expect(onFailure).not.toHaveBeenCalled();
});
