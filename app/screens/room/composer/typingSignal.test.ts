/*
 * Plays keys against fake time to check when typing and its end are told.
 */
import { createTypingSignal } from './typingSignal';

it('tells of typing once it lasts, and of its end only when it was told', () => {
  jest.useFakeTimers();
  const told: boolean[] = [];
  const signal = createTypingSignal((isTyping) => told.push(isTyping));
  signal.raise();
  signal.end();
  jest.advanceTimersByTime(5000);
  expect(told).toEqual([]);

  signal.raise();
  jest.advanceTimersByTime(800);
  // Doesn't restart the delay: counted from the first key it ends at 1100 ms, within these 1600.
  signal.raise();
  jest.advanceTimersByTime(800);
  expect(told).toEqual([true]);
  signal.raise();
  signal.end();
  jest.advanceTimersByTime(5000);
  expect(told).toEqual([true, false]);
});
