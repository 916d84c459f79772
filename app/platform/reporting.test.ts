import { reporting } from './reporting';

const LOGIN_TOKEN = 'x9Kq2vN8mB4cR7tL1wZ5yH3jF6gD0sAaPpOoIiUuYyT';

it.each([
  [
    'https://anna:pw1@chat.example/api/v1/me?rc_token=abc#frag failed',
    'https://chat.example/api/v1/me failed',
  ],
  ['Authorization: Bearer abc.def', 'Authorization: [hidden] [hidden]'],
  ['sent {"password":"hunter2","n":1}', 'sent {"password":[hidden],"n":1}'],
  [`no user for ${LOGIN_TOKEN}`, 'no user for [hidden]'],
  ['Network request failed', 'Network request failed'],
])('keeps of "%s" only "%s"', (message, kept) => {
  const entry = reporting.record({ kind: 'error', name: 'Error', message, details: {} });
  expect(entry).toMatchObject({ message: kept });
});

it('hides credentials and what people wrote, at any depth', () => {
  const params = {
    rid: 'GENERAL',
    msg: 'hello',
    user: { name: 'anna', authToken: 'abc' },
    list: [{ text: 'hi' }],
  };
  expect(reporting.record({ kind: 'event', name: 'x', params })).toMatchObject({
    params: {
      rid: 'GENERAL',
      msg: '[hidden]',
      user: { name: 'anna', authToken: '[hidden]' },
      list: [{ text: '[hidden]' }],
    },
  });
});

it('quotes nothing of a text that could not be parsed, neither in the message nor in the stack', () => {
  let error = new Error();
  try {
    JSON.parse('dear a@b.example, see you at noon');
  } catch (caught) {
    error = caught as Error;
  }
  const { name, message, stack } = error;
  const entry = reporting.record({ kind: 'error', name, message, stack, details: {} });
  expect(JSON.stringify(entry)).not.toContain('dear');
  expect(entry).toMatchObject({ stack: expect.stringContaining('reporting.test.ts') });
});

it('keeps a bounded number of entries, the latest', () => {
  for (let index = 0; index < 1000; index++) reporting.record({ kind: 'screen', name: `${index}` });
  expect(reporting.latest().length).toBeLessThan(500);
  expect(reporting.latest().at(-1)).toMatchObject({ name: '999' });
});
