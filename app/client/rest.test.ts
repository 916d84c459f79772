import { callRest } from './rest';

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
  const failure = expect(callRest(call)).rejects.toMatchObject({ textKey: 'Network_failed' });
  await jest.advanceTimersByTimeAsync(60_000);
  await failure;
});
