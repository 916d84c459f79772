/*
 * Tests paging and search of the member list against a fake server whose answers are held back.
 * Each call queues its resolver in `answers`, and `answer` releases one of them, so the test
 * decides the order in which replies arrive.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { store } from '@/store';
import { setContext } from '@/sync/context';

import { useMembers } from './useMembers';

/**
 * The only match for "han" sits at index 255, beyond the first 250, so a search must reach the
 * last page.
 */
const people = Array.from({ length: 260 }, (_, index) => ({
  _id: `u${index}`,
  username: `user${index}`,
  name: index === 255 ? 'Han Mei' : undefined,
}));
const answers: (() => void)[] = [];
const getRoomMembers = jest.fn(
  (rid: string, allUsers: boolean, skip: number, limit: number) =>
    new Promise((resolve) => {
      const records = (allUsers ? people : people.slice(0, 2)).slice(skip, skip + limit);
      answers.push(() => resolve({ records, isLast: records.length < limit }));
    }),
);
setContext({ client: { getRoomMembers } } as never);
/**
 * Takes the resolver out of the queue, so index 0 is next the oldest call still open.
 */
const answer = (index: number) => act(async () => answers.splice(index, 1)[0]!());

test('shows answers for the list now chosen, and searches all of it in few calls', async () => {
  const { result, rerender } = renderHook(({ all }: { all: boolean }) => useMembers('r1', all), {
    initialProps: { all: false },
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  });
  await waitFor(() => expect(answers).toHaveLength(1));
  rerender({ all: true });
  await waitFor(() => expect(answers).toHaveLength(2));
  // The newer list is answered first; the late reply for the old one must not replace its 25
  // members with 2.
  await answer(1);
  await answer(0);
  expect(result.current.members).toHaveLength(25);

  // A search that begins and ends while a page is on its way.
  act(() => result.current.pages.loadMore());
  act(() => result.current.onChangeText('nobody'));
  await answer(0);
  await answer(0);
  act(() => result.current.onChangeText(''));
  await answer(0);
  // Pages of 25, 25, 100 and 100 add up to 250.
  expect(result.current.members).toEqual(people.slice(0, 250));

  act(() => result.current.onChangeText(' han '));
  await answer(0);
  expect(result.current.members.map(({ username }) => username)).toEqual(['user255']);
  // Not yet a pattern.
  act(() => result.current.onChangeText('han ('));
  expect(result.current.members).toHaveLength(1);
  act(() => result.current.onChangeText(' '));
  expect(result.current.members).toEqual(people);
  // Leaves out the first call, which asked for the online list.
  expect(getRoomMembers.mock.calls.slice(1).map(([, , skip, limit]) => [skip, limit])).toEqual([
    [0, 25],
    [25, 25],
    [50, 100],
    [150, 100],
    [250, 100],
  ]);
});
