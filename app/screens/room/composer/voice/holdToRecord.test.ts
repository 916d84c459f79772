/*
 * Runs the hold logic against a mocked recorder and fake timers. The cases cover the shortest and
 * longest length, a finger lifted before the microphone opens, leaving, and failures. Each makes
 * its own hold but shares the listener and recording mocks, which are cleared before every test.
 */
import { recorder } from '@/platform/recorder';

import { createHoldToRecord } from './holdToRecord';

jest.mock('@/platform/recorder', () => ({ recorder: { start: jest.fn() } }));

const file = { path: 'voice', name: 'voice.webm', type: 'audio/webm', size: 900 };
/**
 * Clearing mocks wipes their calls but keeps these implementations.
 */
const recording = { finish: jest.fn(async () => file), cancel: jest.fn(async () => {}) };
const start = jest.mocked(recorder.start);
const listener = {
  onSeconds: jest.fn(),
  onFinish: jest.fn(),
  onTooShort: jest.fn(),
  onRefused: jest.fn(),
  onFailed: jest.fn(),
};

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  start.mockResolvedValue(recording);
});
afterEach(() => jest.useRealTimers());

function makeHold() {
  const hold = createHoldToRecord();
  hold.listen(listener);
  return hold;
}

/**
 * The async variant also lets promises settle, so pass(0) is enough to await a finish or cancel.
 */
const pass = (milliseconds: number) => jest.advanceTimersByTimeAsync(milliseconds);

// Under 2,000 ms is too short. 3,600 ms rounds down to 3 seconds. At 70,000 ms the clock has
// already released at its first tick past 60,000, and the length is capped to give 60.
it.each([
  { held: 100, sent: [], complaints: 1 },
  { held: 1_000, sent: [], complaints: 1 },
  { held: 3_600, sent: [[file, 3]], complaints: 0 },
  { held: 70_000, sent: [[file, 60]], complaints: 0 },
])('held for $held ms', async ({ held, sent, complaints }) => {
  const hold = makeHold();
  void hold.press();
  await pass(held);
  void hold.release();
  // The second release finds the hold ended, so finish and cancel together still count one call.
  void hold.release();
  await pass(70_000);
  expect(listener.onFinish.mock.calls).toEqual(sent);
  expect(listener.onTooShort).toHaveBeenCalledTimes(complaints);
  expect(recording.finish.mock.calls.length + recording.cancel.mock.calls.length).toBe(1);
  expect(listener.onSeconds).toHaveBeenLastCalledWith(undefined);
});

it.each([
  { opensIn: 100, complaints: 1 },
  // Its user was asked, and let go to allow it.
  { opensIn: 3_000, complaints: 0 },
])('a release before the microphone opens ends it ($opensIn ms)', async ({ opensIn, complaints }) => {
  // The promise replaces this at once with its own resolver, which lets the test decide when the
  // microphone opens.
  let open = () => {};
  start.mockReturnValueOnce(new Promise((resolve) => (open = () => resolve(recording))));
  const hold = makeHold();
  void hold.press();
  void hold.release();
  await pass(opensIn);
  open();
  await pass(70_000);
  expect(recording.cancel).toHaveBeenCalledTimes(1);
  expect(listener.onFinish).not.toHaveBeenCalled();
  expect(listener.onTooShort).toHaveBeenCalledTimes(complaints);

  // A second press works only if the first hold was cleared. Exactly 2,000 ms is long enough and
  // counts as 2 seconds.
  void hold.press();
  await pass(2_000);
  void hold.release();
  await pass(0);
  expect(listener.onFinish).toHaveBeenCalledWith(file, 2);
});

it('leaving ends a recording without sending it', async () => {
  const hold = makeHold();
  void hold.press();
  await pass(5_000);
  void hold.cancel();
  await pass(0);
  expect(recording.cancel).toHaveBeenCalledTimes(1);
  expect(listener.onFinish).not.toHaveBeenCalled();
});

it('tells of a microphone that fails, and of a lost recording', async () => {
  const hold = makeHold();
  start.mockRejectedValueOnce(new Error('busy'));
  void hold.press();
  await pass(3_000);
  // The failed start has already cleared the hold, so this release does nothing and the next press
  // can begin.
  void hold.release();
  expect(listener.onFailed).toHaveBeenCalledTimes(1);

  recording.finish.mockRejectedValueOnce(new Error('disk full'));
  void hold.press();
  await pass(3_000);
  void hold.release();
  await pass(0);
  expect(listener.onFailed).toHaveBeenCalledTimes(2);
  expect(listener.onFinish).not.toHaveBeenCalled();
});
