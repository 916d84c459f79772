/*
 * Feeds page addresses to followSignIn under fake timers and checks which of them yield
 * credentials, and how often. The follow helper starts a watch for the token "own" and reports the
 * addresses in order; each test then moves the clock or lets promises settle. The tests about
 * fetched tokens also put the server and its page into the shared store, and stand mocks in for
 * fetch and the question to the user.
 */
import * as alert from '@/lib/alert';
import { store } from '@/store';
import { selectServerRequest } from '@/store/actions/server';
import { addSettings } from '@/store/actions/settings';

import type { AuthType } from './completion';
import { followSignIn } from './followSignIn';

const server = 'https://chat.example.com';
/**
 * Encodes a record the way pages carry it behind the "#"; readFragment undoes this in reverse
 * order.
 */
const record = (fields: object) => encodeURIComponent(JSON.stringify(fields));
const secret = { credentialToken: 'own', credentialSecret: 'secret' };
const saml = { credentialToken: 'own', saml: true };

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function follow(authType: AuthType, ...addresses: string[]) {
  const finish = jest.fn();
  const watch = followSignIn({ authType, server, ssoToken: 'own' }, finish);
  addresses.forEach(watch.onAddress);
  return { finish, watch };
}

// Where undefined is expected, finish must not be called at all. Those rows try a foreign token,
// the server's address in the query or at the start of a longer host name, and a broken percent
// escape, which must be ignored and not throw.
test.each<[AuthType, string, object | undefined]>([
  ['oauth', `${server}/_oauth/x?close#${record(secret)}`, { oauth: secret }],
  ['oauth', `${server}/_oauth/x?close#${record(secret)}#_=_`, { oauth: secret }],
  ['oauth', `${server}/_oauth/x?close#${record({ ...secret, credentialToken: 'foreign' })}`, undefined],
  ['oauth', `https://evil.example/?${server}#${record(secret)}`, undefined],
  ['oauth', `${server}.evil.example/#${record(secret)}`, undefined],
  ['oauth', `${server}/#%E0%A4%A`, undefined],
  ['saml', `${server}/_saml/validate/company/own`, saml],
  ['saml', `${server}/home?saml_idp_credentialToken=own`, saml],
  ['saml', `${server}/home?saml_idp_credentialToken=named`, { credentialToken: 'named', saml: true }],
  ['saml', `https://evil.example/?saml_idp_credentialToken=named&from=${server}`, undefined],
  ['saml', `https://evil.example/validate?server=${server}`, undefined],
  ['cas', `${server}/_cas/own?ticket=1`, { cas: { credentialToken: 'own' } }],
  ['cas', `https://id.example.com/login?service=${server}`, undefined],
  ['iframe', `${server}/#${record({ event: 'login-with-token', loginToken: 'key' })}`, { resume: 'key' }],
  [
    'iframe',
    `https://evil.example/?${server}#${record({ event: 'login-with-token', token: 'key' })}`,
    undefined,
  ],
])('%s at %s', (authType, address, expected) => {
  const { finish } = follow(authType, address);
  // The wait is exactly the quiet time, so the timer has just fired. Comparing the whole list of
  // calls checks the credentials and that there was only one call.
  jest.advanceTimersByTime(3000);
  expect(finish.mock.calls).toEqual(expected ? [[expected]] : []);
});

test('of several completing pages the last one counts, and none once the screen has closed', () => {
  const { finish, watch } = follow('saml', `${server}/_saml/validate/x`);
  jest.advanceTimersByTime(2000);
  // This second address restarts the wait. At 4000 ms only 2000 ms have passed since then, so
  // nothing has finished; without the restart the first address would have ended the sign-in at
  // 3000 ms.
  watch.onAddress(`${server}/home?saml_idp_credentialToken=own`);
  jest.advanceTimersByTime(2000);
  expect(finish).not.toHaveBeenCalled();
  watch.stop();
  jest.advanceTimersByTime(5000);
  expect(finish).not.toHaveBeenCalled();
});

const other = 'https://id.example.com/api';

// In each row, page is the address in the settings, end is where the request arrives after
// redirects, and asked holds the user's answers in order. The last row fetches before it asks,
// since only the response shows that the page led elsewhere; the refusal then discards the token.
test.each([
  { by: "the server's own page", page: `${server}/api`, asked: [], isFetched: true, isIn: true },
  { by: "another's, as the user agrees", page: other, asked: [true], isFetched: true, isIn: true },
  { by: "another's, as the user doesn't", page: other, asked: [false], isFetched: false, isIn: false },
  {
    by: "an own page that leads on to another's",
    page: `${server}/api`,
    end: other,
    asked: [false],
    isFetched: true,
    isIn: false,
  },
])('a token is given once by $by', async ({ page, end = page, asked, isFetched, isIn }) => {
  store.dispatch(selectServerRequest(server));
  store.dispatch(addSettings({ Accounts_Iframe_api_url: page }));
  const response = { url: end, json: async () => ({ loginToken: 'key' }) } as Response;
  // Resetting the mocks keeps the counts below from depending on earlier rows.
  const ask = jest.spyOn(globalThis, 'fetch').mockReset().mockResolvedValue(response);
  const question = jest.spyOn(alert, 'askFirst').mockReset();
  asked.forEach((answer) => question.mockResolvedValueOnce(answer));

  const report = `${server}/#${record({ event: 'try-iframe-login' })}`;
  // Two reports in a row must lead to one request and one question.
  const { finish } = follow('iframe', report, report);
  // Moving the clock by nothing still lets the chain of question, request and reply settle. It
  // also shows that a fetched token ends the sign-in at once, without the quiet time.
  await jest.advanceTimersByTimeAsync(0);
  expect(ask).toHaveBeenCalledTimes(isFetched ? 1 : 0);
  expect(finish.mock.calls).toEqual(isIn ? [[{ resume: 'key' }]] : []);
  expect(question).toHaveBeenCalledTimes(asked.length);
  // The question must name both the server and the page, or the user couldn't tell whose word is
  // being accepted.
  for (const [{ message }] of question.mock.calls) {
    expect(message).toContain('chat.example.com');
    expect(message).toContain('id.example.com');
  }
});

test('whoever agrees to a login by another page is told when none comes of it', async () => {
  store.dispatch(selectServerRequest(server));
  store.dispatch(addSettings({ Accounts_Iframe_api_url: other }));
  // A rejected TypeError is how fetch reports a network failure. The error is caught, and the
  // alert follows because the user had agreed.
  jest.spyOn(globalThis, 'fetch').mockReset().mockRejectedValue(new TypeError('Failed to fetch'));
  jest.spyOn(alert, 'askFirst').mockReset().mockResolvedValue(true);
  const told = jest.spyOn(alert, 'showErrorAlert');
  const { finish } = follow('iframe', `${server}/#${record({ event: 'try-iframe-login' })}`);
  await jest.advanceTimersByTimeAsync(0);
  expect(finish).not.toHaveBeenCalled();
  expect(told).toHaveBeenCalledWith('认证失败！请再试一次', expect.anything());
});
