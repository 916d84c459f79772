import * as alert from '@/lib/alert';
import * as apple from '@/platform/appleSignIn';
import { BASE_API_URL } from '@/platform/buildSettings';
import { store } from '@/store';
import { selectServerRequest } from '@/store/actions/server';

import { signInWith } from './openSignIn';

test.each([
  { at: "the operator's server", server: BASE_API_URL, answers: [], isAsked: true },
  { at: 'another, as the user agrees', server: 'https://other.example', answers: [true], isAsked: true },
  { at: "another, as the user doesn't", server: 'https://other.example', answers: [false], isAsked: false },
])('Apple vouches for the user at $at', async ({ server, answers, isAsked }) => {
  store.dispatch(selectServerRequest(server));
  const vouch = jest.spyOn(apple, 'signInWithApple').mockReset().mockRejectedValue(new Error('turned back'));
  const question = jest.spyOn(alert, 'askFirst').mockReset();
  answers.forEach((answer) => question.mockResolvedValueOnce(answer));
  signInWith({ name: 'apple', authType: 'apple' });
  await new Promise(process.nextTick);
  expect(vouch).toHaveBeenCalledTimes(isAsked ? 1 : 0);
  expect(question.mock.calls.map(([{ message }]) => message)).toEqual(
    answers.map(() => expect.stringContaining('other.example')),
  );
});
