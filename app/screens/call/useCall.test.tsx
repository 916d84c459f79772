/*
 * Runs useCall against a real store and fake timers, with the room focused throughout, so that the
 * screen lock alone decides when the call may leave its waiting state.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';

import { setLocalAuthenticated } from '@/store/actions/login';
import { createStore } from '@/store/createStore';

import { useCall } from './useCall';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a call that opens behind the screen lock starts after it, and one under way goes on', () => {
  const { store } = createStore();
  const turnLock = (isOpen: boolean) => act(() => void store.dispatch(setLocalAuthenticated(isOpen)));
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  turnLock(false);
  const { result } = renderHook(() => useCall('r1', true), { wrapper });
  // Five seconds outlast the hook's start delay of one, so a call still waiting afterwards was
  // held back by the lock, not by the clock.
  const pass = () => act(() => jest.advanceTimersByTime(5000));
  pass();
  expect(result.current.state).toBe('waiting');

  turnLock(true);
  pass();
  expect(result.current.state).toBe('started');
  act(() => result.current.onJoined());
  turnLock(false);
  turnLock(true);
  pass();
  expect(result.current.state).toBe('joined');
  act(() => result.current.stop());
});
