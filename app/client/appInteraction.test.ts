/*
 * Runs requestInteraction against a mocked fetch, to see which address it asks and how it reads
 * status and body.
 */
import { requestInteraction } from './appInteraction';
import type { ServerCalls } from './transport';

const login = { userId: 'u', authToken: 't' };

function connect(status: number, body: string) {
  const fetch = jest.fn(async (_: string) => ({ ok: status < 300, text: body }));
  const calls = { transport: { server: 'https://chat.example' }, login, fetch } as unknown as ServerCalls;
  return { fetch, ask: (appId: string) => requestInteraction(calls, appId, {}) };
}

it('reaches no other address by the name of an app', async () => {
  const { ask, fetch } = connect(200, '');
  await ask('../../v1/logout?x#y');
  expect(new URL(fetch.mock.calls[0]![0]).pathname).toBe(
    '/api/apps/ui.interaction/..%2F..%2Fv1%2Flogout%3Fx%23y/',
  );
  // Encoding leaves dots as they are, so ".." has to be refused outright. The count of one shows
  // that no second request went out.
  await expect(ask('..')).rejects.toThrow();
  expect(fetch).toHaveBeenCalledTimes(1);
});

it.each([
  { status: 200, body: '', answer: { isRefused: false } },
  { status: 422, body: '{"type":"errors"}', answer: { isRefused: true, reply: { type: 'errors' } } },
  { status: 500, body: '<html>', answer: undefined },
])('with status $status and body "$body"', async ({ status, body, answer }) => {
  const asked = connect(status, body).ask('app');
  // An empty body is fine for a success, but a 500 with HTML has no reply to parse and rejects.
  if (answer) await expect(asked).resolves.toEqual(answer);
  else await expect(asked).rejects.toThrow();
});
