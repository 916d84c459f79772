/*
 * Checks how long the wait after too many wrong entries still lasts when the clock is changed or
 * the app starts anew, by moving the wall clock and the steady clock apart.
 */
import { MAX_ATTEMPTS, TIME_TO_LOCK } from './constants';

type Passcode = typeof import('./passcode');

/** As each start of the app loads it, on the same storage. */
function startApp(): Passcode {
  let passcode!: Passcode;
  // Loaded outside the isolation, so that both starts share one storage while the module's own
  // `wait` begins empty.
  const storage = jest.requireActual('@/platform/keyValueStore');
  jest.isolateModules(() => {
    jest.doMock('@/platform/keyValueStore', () => storage);
    passcode = jest.requireActual('./passcode');
  });
  return passcode;
}

jest.useFakeTimers();
const steady = jest.spyOn(performance, 'now');
const setClocks = (time: number, tick: number) => {
  jest.setSystemTime(Date.UTC(2026, 11, 27) + time);
  steady.mockReturnValue(tick);
};
const HOUR = 3_600_000;

// A new start 10,000 ms later leaves 30,000 - 10,000 = 20,000. With the clock an hour back, the
// time passed is negative and counts as 0, so the full 30,000 are left.
test.each([
  ['goes on', 'the clock is set forward', false, HOUR, 1000, TIME_TO_LOCK - 1000],
  ['goes on', 'the clock is set back', false, -HOUR, 1000, TIME_TO_LOCK - 1000],
  ['is over', 'the clock is set back', false, -HOUR, TIME_TO_LOCK, 0],
  ['goes on', 'the app starts anew', true, 10_000, 0, TIME_TO_LOCK - 10_000],
  ['begins anew', 'the app starts anew with the clock set back', true, -HOUR, 0, TIME_TO_LOCK],
])('the wait after wrong entries %s when %s', async (_, __, isNewStart, time, tick, left) => {
  setClocks(0, 0);
  const before = startApp();
  await before.resetAttempts();
  for (let entry = 1; entry <= MAX_ATTEMPTS; entry++) {
    expect(await before.countWrongEntry()).toBe(entry === MAX_ATTEMPTS);
  }
  expect(await before.getLockedUntil()).toBe(TIME_TO_LOCK);
  setClocks(time, tick);
  const { getLockedUntil } = isNewStart ? startApp() : before;
  expect(((await getLockedUntil()) ?? tick) - tick).toBe(left);
});
