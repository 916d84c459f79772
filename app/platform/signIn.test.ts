/** @jest-environment jsdom */
import { signIn } from './signIn.web';

/**
 * What the mocked document getters read, so a case can change it in mid-test.
 */
const look = { hidden: false, hasFocus: false };
const opened = { closed: false, close() {}, location: { replace() {} } };

const show = (hidden: boolean) => {
  look.hidden = hidden;
  // The sign-in rereads `document.hidden` only on this event, so setting the flag alone would go
  // unnoticed.
  document.dispatchEvent(new Event('visibilitychange'));
};

beforeEach(() => {
  jest.useFakeTimers();
  Object.assign(look, { hidden: false, hasFocus: false });
  opened.closed = false;
  jest.spyOn(document, 'hidden', 'get').mockImplementation(() => look.hidden);
  jest.spyOn(document, 'hasFocus').mockImplementation(() => look.hasFocus);
  jest.spyOn(window, 'open').mockReturnValue(opened as never);
});

// The last event decides: true, false ends visible and counts as a return; a further true takes
// that back.
test.each<[string, boolean, () => void]>([
  ['focused again', true, () => (look.hasFocus = true)],
  ['uncovered by its tab', true, () => [true, false].forEach(show)],
  ['visible beside its window all along', false, () => {}],
  ['covered once more', false, () => [true, false, true].forEach(show)],
])('a sign-in in a window that counts as closed is over where the app is %s', (_state, isOver, happen) => {
  const onClosed = jest.fn();
  signIn.windows!.openUntilClosed('https://a.example/login', onClosed);
  happen();
  jest.advanceTimersByTime(1000);
  // Three checks, 300 ms apart, have passed by now, but the window is still open.
  expect(onClosed).not.toHaveBeenCalled();
  opened.closed = true;
  jest.advanceTimersByTime(1000);
  // The first call also stops the interval, so the checks after it add none.
  expect(onClosed).toHaveBeenCalledTimes(isOver ? 1 : 0);
});
