/*
 * Follows the hook through its life: it asks on mounting, again on the event, and no more once the
 * user is no longer alone.
 */
import { renderHook } from '@testing-library/react-native';

import { AppEventEmitter } from '@/lib/appEvents';

import { getParent } from './inviter';
import { useInviter } from './useInviter';

// It must return a promise, as the hook calls `catch` on the result.
jest.mock('./inviter', () => ({ getParent: jest.fn(async () => {}) }));
// Every selector yields true, so the user counts as logged in.
jest.mock('@/store', () => ({ useAppSelector: () => true }));

test('who names an inviter meets them at once, unless there is somebody to talk to', () => {
  const { rerender } = renderHook(useInviter, { initialProps: true });
  expect(getParent).toHaveBeenCalledTimes(1);
  AppEventEmitter.emit('INVITER_NAMED');
  expect(getParent).toHaveBeenCalledTimes(2);
  rerender(false);
  // The effect's cleanup has taken the listener off, so the count stays at 2.
  AppEventEmitter.emit('INVITER_NAMED');
  expect(getParent).toHaveBeenCalledTimes(2);
});
