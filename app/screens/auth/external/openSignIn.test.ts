/*
 * Presses service buttons through signInWith with different servers selected, and checks what is
 * opened or asked for. At the operator's server nobody is questioned; at another, the user's
 * answer decides whether Apple or Google is turned to.
 */
import * as alert from '@/lib/alert';
import * as apple from '@/platform/appleSignIn';
import { BASE_API_URL } from '@/platform/buildSettings';
import { links } from '@/platform/links';
import { signIn } from '@/platform/signIn';
import { store } from '@/store';
import { selectServerRequest } from '@/store/actions/server';
import * as webSignIn from '@/sync/session/webSignIn';

import { signInWith } from './openSignIn';

const other = 'https://other.example';
const google = { name: 'google', authType: 'oauth', clientId: 'id' };

const begin = async (server: string, service: typeof google | { name: string; authType: string }) => {
  store.dispatch(selectServerRequest(server));
  signInWith(service);
  // signInWith returns before its asynchronous part is done; by the time setImmediate fires, the
  // promise callbacks that were waiting have run.
  await new Promise(setImmediate);
};

test.each([
  { at: "the operator's server", server: BASE_API_URL, answers: [], isAsked: true },
  { at: 'another, as the user agrees', server: other, answers: [true], isAsked: true },
  { at: "another, as the user doesn't", server: other, answers: [false], isAsked: false },
])('Apple and Google vouch for the user at $at', async ({ server, answers, isAsked }) => {
  // Apple is made to refuse, so the attempt ends before any login: only whether it was asked
  // matters here.
  const byApple = jest
    .spyOn(apple, 'signInWithApple')
    .mockReset()
    .mockRejectedValue(new Error('turned back'));
  // Without signIn.windows, Google's page is opened through links.open.
  const byGoogle = jest.spyOn(links, 'open').mockReset().mockResolvedValue(undefined);
  const question = jest.spyOn(alert, 'askFirst').mockReset();
  for (const [service, vouch] of [
    [{ name: 'apple', authType: 'apple' }, byApple],
    [google, byGoogle],
  ] as const) {
    answers.forEach((answer) => question.mockResolvedValueOnce(answer));
    await begin(server, service);
    expect(vouch).toHaveBeenCalledTimes(isAsked ? 1 : 0);
  }
  // Both services ask for themselves, hence twice the answers of one.
  expect(question).toHaveBeenCalledTimes(answers.length * 2);
  for (const [{ message }] of question.mock.calls) expect(message).toContain('other.example');
});

test("in a browser, the operator's answer goes to no other server that had the user ask for it", async () => {
  const openForAnswer = jest.fn(() => true);
  // With windows present, Google takes the browser's path through openForAnswer. Returning true
  // means that the window wasn't blocked, so no alert is shown.
  jest.replaceProperty(signIn, 'windows', { openForAnswer } as never);
  const expected = jest.spyOn(webSignIn, 'expectAnswer').mockResolvedValue(undefined);
  await begin(other, google);
  expect(expected).not.toHaveBeenCalled();
  await begin(BASE_API_URL, google);
  expect(expected).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ server: BASE_API_URL }));
  // The window opens for both servers; only the expecting of an answer differs.
  expect(openForAnswer).toHaveBeenCalledTimes(2);
});
