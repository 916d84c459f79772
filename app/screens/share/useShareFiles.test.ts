/*
 * Exercises the hook that holds files about to be shared: which it refuses, which it hands out,
 * whom it tells about the rest, and which file comes into view after a removal. The tests read
 * `result.current` again after each `act`, because its functions work on the list of the render
 * that made them.
 */
import { act, renderHook } from '@testing-library/react-native';

import { useShareFiles } from './useShareFiles';

const file = (path: string, size = 10) => ({ path, name: path, type: 'image/png', size });
const ignore = { onRemove() {} };

it('hands out what the server takes, once, and gives back the rest when the screen closes', () => {
  // The limit below is 10, so a size of 10 still passes and 11 is refused.
  const given = [file('small'), file('large', 11), file('removed')];
  const givenBack: string[] = [];
  const owner = {
    onRemove: (path: string) => givenBack.push(`${path}, by the user`),
    onLeft: (path: string) => givenBack.push(path),
  };
  const { result, unmount } = renderHook(() => useShareFiles(given, { maxSize: 10 }, owner));
  expect(result.current.attachments.map(({ refusal }) => refusal)).toEqual([
    undefined,
    'error-file-too-large',
    undefined,
  ]);
  act(() => void result.current.remove(result.current.attachments[2]!));
  expect(result.current.take()).toEqual([file('small')]);
  expect(result.current.take()).toEqual([]);
  // Only paths still in the hook's set are reported now: "removed" left it on removal and "small"
  // on the first `take`, which leaves "large".
  unmount();
  expect(givenBack).toEqual(['removed, by the user', 'large']);
});

it.each([
  { selected: 0, removed: 0, next: 'b' },
  { selected: 2, removed: 2, next: 'b' },
  { selected: 2, removed: 0, next: 'c' },
])('removing $removed while $selected is in view shows $next', ({ selected, removed, next }) => {
  const given = ['a', 'b', 'c'].map((path) => file(path));
  const { result } = renderHook(() => useShareFiles(given, {}, ignore));
  // Needs an `act` of its own, because `remove` compares the file with the `selected` of its own
  // render.
  act(() => result.current.select(result.current.attachments[selected]!));
  act(() => void result.current.remove(result.current.attachments[removed]!));
  expect(result.current.selected.path).toBe(next);
});
