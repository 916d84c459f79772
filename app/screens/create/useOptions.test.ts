/*
 * Runs the hook with fake timers through one search that succeeds and one that fails, to see that
 * the failure empties the options.
 */
import { act, renderHook } from '@testing-library/react-native';

import { networkFailure } from '@/platform/failure';

import { useOptions } from './useOptions';

jest.mock('@/sync/context', () => ({ getContext: () => ({}) }));

test('what fitted an earlier text is not offered for one that could not be looked for', async () => {
  jest.useFakeTimers();
  // The first call finds someone; each later one is rejected.
  const find = jest.fn().mockResolvedValueOnce(['小明']).mockRejectedValue(networkFailure('offline'));
  const { result } = renderHook(() => useOptions(find));
  // One second is well past the hook's typing pause of 300 ms.
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(result.current.options).toEqual(['小明']);
  act(() => result.current.onSearch('李'));
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(result.current).toMatchObject({ options: [], failure: '网络异常' });
});
