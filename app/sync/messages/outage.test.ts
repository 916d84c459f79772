/*
 * Checks when texts that wait for one server are given up together. Each test writes texts with
 * `waitTogether`, tries them through `attempt`, which turns the outcome into a word, and moves a
 * faked clock in between. Time counts only from a failed try on, so the order of tries and pauses
 * is what each test is about.
 */
import { Cancelled } from '@/lib/cancelled';
import { networkFailure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { APP_STATE } from '@/store/actionTypes';

import { tellLogin } from '../awaitLogin';
import type { ServerContext } from '../context';
import { waitTogether } from './outage';

jest.useFakeTimers();

const pass = (seconds: number) => jest.advanceTimersByTime(seconds * 1000);

const beAway = (seconds: number) => {
  store.dispatch({ type: APP_STATE.BACKGROUND } as never);
  pass(seconds);
  store.dispatch({ type: APP_STATE.FOREGROUND } as never);
};

type Text = ReturnType<typeof waitTogether>;

const UNANSWERED = networkFailure('cut off');
const ONE_TOO_MANY = new Refusal({ status: 429, data: { success: false } });

/** What becomes of a text that is tried now, without a line unless told otherwise. */
const attempt = (text: Text, hasLine = false, failure: Error = UNANSWERED) =>
  text(async () => {
    if (!hasLine) throw failure;
    return 'sent';
  }).catch((error) =>
    error instanceof Cancelled ? 'given up' : error === UNANSWERED ? 'unanswered' : 'refused',
  );

const write = (context: ServerContext, count: number) =>
  Array.from({ length: count }, () => waitTogether(context));

let context: ServerContext;
// The outage hangs on the context, so a new object keeps the state of one test out of the next.
beforeEach(() => (context = {} as ServerContext));

test('all that wait are given up together, a minute after the first unanswered call', async () => {
  const [first, second] = write(context, 2);
  pass(100);
  expect(await attempt(first!)).toBe('unanswered');
  pass(50);
  const [third] = write(context, 1);
  pass(9);
  expect(await attempt(first!)).toBe('unanswered');
  // 50 + 9 + 1 seconds since the first failure. The 100 before it don't count, and the try after
  // 59 did not begin the time anew.
  pass(1);
  for (const text of [first, second, third]) expect(await attempt(text!, true)).toBe('given up');

  // What is written then is tried all the same.
  const [fourth, fifth] = write(context, 2);
  // This text was written with a chance of its own. The try swaps that for the shared one, which
  // is over, so the next is refused without calling `send`.
  expect(await attempt(fourth!)).toBe('unanswered');
  expect(await attempt(fourth!)).toBe('given up');
  expect(await attempt(fifth!, true)).toBe('sent');
});

test('a server that has had too many gets three minutes, whatever else goes wrong in them', async () => {
  const [first, second] = write(context, 2);
  const refuse = (text: Text) => attempt(text, false, ONE_TOO_MANY);
  await attempt(first!);
  pass(59);
  // 180 seconds are more than the 60 that run, so the count starts again here. The same refusal
  // 179 seconds later changes nothing.
  expect(await refuse(first!)).toBe('refused');
  pass(179);
  expect(await refuse(first!)).toBe('refused');
  expect(await attempt(second!)).toBe('unanswered');
  pass(1);
  for (const text of [first, second]) expect(await attempt(text!, true)).toBe('given up');
});

test('time in another app does not count, and each is tried after the return', async () => {
  const [first, second] = write(context, 2);
  await attempt(first!);
  pass(40);
  beAway(600);
  pass(19);
  expect(await attempt(first!)).toBe('unanswered');
  beAway(600);
  pass(1);
  // The last of the 60 seconds is used up, but `first` still holds the chance from before the
  // second return. This try takes the current one, which is over.
  expect(await attempt(first!)).toBe('unanswered');
  expect(await attempt(first!)).toBe('given up');
  expect(await attempt(second!, true)).toBe('sent');
});

test('what was under way as the user left is tried again, however long the line had been away', async () => {
  const [first] = write(context, 1);
  await attempt(first!);
  pass(60);
  const [late] = write(context, 1);
  let breakOff!: (error: Error) => void;
  // `send` runs before anything is awaited, so `breakOff` is set when the next line is reached.
  const sending = late!(() => new Promise((_, reject) => (breakOff = reject))).catch(() => {});
  beAway(600);
  breakOff(UNANSWERED);
  await sending;
  // The broken try had taken the chance that was over. The return cleared that one and put another
  // in its place, so one more try is free.
  expect(await attempt(late!, true)).toBe('sent');
});

test.each([
  ['an answer', () => attempt(write(context, 1)[0]!, true)],
  ['a new login', () => tellLogin(context)],
])('%s ends the outage', async (_, end) => {
  const [first, second] = write(context, 2);
  await attempt(first!);
  pass(59);
  await end();
  expect(await attempt(first!)).toBe('unanswered');
  pass(59);
  // 118 seconds after the first failure: the old count would have run out 58 seconds ago.
  expect(await attempt(second!)).toBe('unanswered');
  pass(1);
  expect(await attempt(second!)).toBe('given up');
});
