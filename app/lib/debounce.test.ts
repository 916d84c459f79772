/*
 * Drives the debouncer with fake timers, through a trailing burst, a leading burst and a stop in
 * the middle of the wait.
 */
import { debounce } from './debounce';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('runs once after the burst, with the last arguments', () => {
  const run = jest.fn();
  const debounced = debounce(run, 100);
  debounced('a');
  jest.advanceTimersByTime(99);
  debounced('b');
  // By now 198 ms have passed since "a", but only 99 since "b", which restarted the wait.
  jest.advanceTimersByTime(99);
  expect(run).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(run.mock.calls).toEqual([['b']]);
});

it('with leading runs the first call at once and nothing more until the burst has ended', () => {
  const run = jest.fn();
  const debounced = debounce(run, 100, true);
  debounced('a');
  expect(run.mock.calls).toEqual([['a']]);
  // Two steps of 60 ms exceed the wait of 100, so "c" would run here if "b" had not prolonged the
  // burst.
  jest.advanceTimersByTime(60);
  debounced('b');
  jest.advanceTimersByTime(60);
  debounced('c');
  jest.advanceTimersByTime(100);
  expect(run).toHaveBeenCalledTimes(1);
  // The quiet 100 ms cleared the timer, so this call leads a new burst and runs without any
  // advance of the clock.
  debounced('d');
  expect(run).toHaveBeenLastCalledWith('d');
});

it('drops the waiting call when stopped, and works again afterwards', () => {
  const run = jest.fn();
  const debounced = debounce(run, 100);
  debounced('a');
  debounced.stop();
  jest.runAllTimers();
  expect(run).not.toHaveBeenCalled();
  debounced('b');
  jest.runAllTimers();
  expect(run).toHaveBeenCalledWith('b');
});
