import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';

import { store } from '@/store';
import { setContext } from '@/sync/context';

import { useMembers } from './useMembers';

const people = Array.from({ length: 60 }, (_, index) => ({
  _id: `u${index}`,
  username: `user${index}`,
  name: index === 55 ? 'Han Mei' : undefined,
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
const answer = (index: number) => act(async () => answers.splice(index, 1)[0]!());

test('shows answers for the list now chosen, and searches all of it', async () => {
  const { result, rerender } = renderHook(({ all }: { all: boolean }) => useMembers('r1', all), {
    initialProps: { all: false },
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  });
  await waitFor(() => expect(answers).toHaveLength(1));
  rerender({ all: true });
  await waitFor(() => expect(answers).toHaveLength(2));
  await answer(1);
  await answer(0);
  expect(result.current.members).toHaveLength(25);

  act(() => result.current.onChangeText(' han '));
  await answer(0);
  await answer(0);
  expect(result.current.members.map(({ username }) => username)).toEqual(['user55']);
  // Not yet a pattern.
  act(() => result.current.onChangeText('han ('));
  expect(result.current.members).toHaveLength(1);
  act(() => result.current.onChangeText(' '));
  expect(result.current.members).toHaveLength(60);
  expect(getRoomMembers).toHaveBeenCalledTimes(4);
});
