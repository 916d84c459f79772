/*
 * Checks `callRest` against a stubbed `fetch`, so that nothing goes over a network. One answer
 * carries a `Date` header, which has to reach `onDated` in epoch milliseconds; one request stays
 * open until the time limit calls it off.
 */
import { callRest } from './rest';

test('an answer tells the time of its server', async () => {
  // `callOnce` only calls `get` on the headers, so a Map will do, but unlike real headers it tells
  // "Date" from "date".
  const headers = new Map([['Date', 'Tue, 05 Jan 2027 08:00:00 GMT']]);
  const response = { status: 200, headers, json: async () => ({}) } as unknown as Response;
  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(response);
  const onDated = jest.fn();
  await callRest({ method: 'GET', address: 'https://chat.example.com/api/v1/me', headers: {}, onDated });
  expect(onDated).toHaveBeenCalledWith(Date.UTC(2027, 0, 5, 8));
});

test('a call that nobody answers fails like one without a network', async () => {
  jest.useFakeTimers();
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(
      (_, options) =>
        new Promise((_resolve, reject) =>
          options?.signal?.addEventListener('abort', () => reject(new Error('Aborted'))),
        ),
    );
  const call = {
    method: 'GET',
    address: 'https://chat.example.com/api/v1/chat.getMessage',
    headers: {},
  } as const;
  // Expected before the clock moves, or the rejection would come while nobody handles it. The call
  // names no limit, so the default of 60,000 ms applies.
  const failure = expect(callRest(call)).rejects.toMatchObject({ textKey: 'Network_failed' });
  await jest.advanceTimersByTimeAsync(60_000);
  await failure;
});
