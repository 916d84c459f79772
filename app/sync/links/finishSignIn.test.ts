/** @jest-environment node */
import { openTestServer, until } from '../testSession';

import { watch, store } from '@/store';
import { selectServerRequest } from '@/store/actions/server';

import { getContext } from '../context';
import { wantLogin } from '../session/wantedLogin';
import { expectAnswer } from '../session/webSignIn';
import { finishSignIn } from './finishSignIn';

test('only the answer to an own request logs in, once, and on its own server', async () => {
  const [own, other] = [await openTestServer(), await openTestServer()];
  const dispatch = jest.spyOn(store, 'dispatch');
  const logins = () => dispatch.mock.calls.filter(([{ type }]) => type === 'LOGIN_REQUEST');
  const follow = (credentialToken: string) =>
    watch(() => finishSignIn({ type: 'oauth', credentialToken, credentialSecret: 'secret' }));
  // No event tells that a login did not happen, so the test gives it 50 ms to show up.
  const settle = () => new Promise((resolve) => setTimeout(resolve, 50));
  const open = async (server: string) => {
    store.dispatch(selectServerRequest(server));
    await until(() => getContext()?.server === server && store.getState().server.connected);
  };

  await open(other);
  follow('never-asked-for');
  // The request belongs to `own` while `other` is selected, so `finishSignIn` has to wait in its
  // loop for the right server.
  await expectAnswer(wantLogin(), { server: own, credentialToken: 'own' });
  follow('own');
  await settle();
  expect(logins()).toEqual([]);

  // Selecting `own` lets the waiting saga go on, without another link.
  await open(own);
  await until(() => logins().length > 0);
  follow('own');
  await settle();
  const external = { oauth: { credentialToken: 'own', credentialSecret: 'secret' } };
  // `toMatchObject` also compares the length of an array, so a second login from the repeated link
  // would fail here.
  expect(logins().map(([action]) => action)).toMatchObject([{ credentials: { external } }]);
});
