/*
 * Lets questions fail in a set order under fake timers, and counts how often `untilAnswered` asks
 * before it gives up. Asking goes on only for the current context, so that one is set before each
 * test.
 */
import { networkFailure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';

import { type ServerContext, setContext } from './context';
import { untilAnswered } from './untilAnswered';

const context = { server: 'https://chat.example' } as ServerContext;

beforeEach(() => {
  jest.useFakeTimers();
  setContext(context);
});
afterEach(() => jest.useRealTimers());

test('asks again while nobody answers or the server is in trouble, and no longer once it says no', async () => {
  const no = new Refusal({ status: 403 });
  const ask = jest
    .fn()
    .mockRejectedValueOnce(networkFailure('a page of somebody else'))
    .mockRejectedValueOnce(new Refusal({ status: 429 }))
    // By a gateway on the way.
    .mockRejectedValueOnce(new Refusal({ status: 401, data: { message: 'Unauthorized' } }))
    .mockRejectedValueOnce(new Refusal({ error: 500, reason: 'Internal server error' }))
    .mockRejectedValueOnce(no);
  // Handled before the clock moves, so that the rejection never stands without a listener.
  const asked = expect(untilAnswered(context, 'roles', ask)).rejects.toBe(no);
  // The four pauses add up to 15 seconds, so the fifth question, which gets the lasting refusal,
  // goes out with the very last millisecond.
  await jest.advanceTimersByTimeAsync(14_999);
  expect(ask).toHaveBeenCalledTimes(4);
  await jest.advanceTimersByTimeAsync(1);
  await asked;
});

test('leaves it to a newer question, and ends with the server', async () => {
  const ask = jest.fn().mockRejectedValue(networkFailure('away'));
  const former = expect(untilAnswered(context, 'roles', ask)).rejects.toThrow('Cancelled');
  const latest = expect(untilAnswered(context, 'roles', ask)).rejects.toThrow('Cancelled');
  await jest.advanceTimersByTimeAsync(1000);
  await former;
  // Both ask at once, which makes two. After the pause the former finds its name taken and ends,
  // and only the latest asks a third time.
  expect(ask).toHaveBeenCalledTimes(3);
  setContext(undefined);
  await jest.advanceTimersByTimeAsync(2000);
  await latest;
  expect(ask).toHaveBeenCalledTimes(3);
});
