/** @jest-environment node */
import { calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import * as alert from '@/platform/alert';
import { store } from '@/store';
import { appStart, ROOT_OUTSIDE } from '@/store/actions/app';
import {
  inviteLinksClear,
  inviteLinksCreate,
  inviteLinksRequest,
  inviteLinksSetParams,
  inviteLinksSetToken,
} from '@/store/actions/inviteLinks';
import { selectServerRequest } from '@/store/actions/server';

import { getContext } from '../context';
import { forgetSession } from '../session/forgetServer';

const CALL = 'POST findOrCreateInvite';
const getInvite = () => store.getState().inviteLinks.invite;

test('a link is made on the chosen terms; a failure is told, and what comes too late is dropped', async () => {
  const showAlert = jest.spyOn(alert, 'showAlert').mockReturnValue(0);
  const url = await openTestServer();
  const { database } = await logIn(url);
  // The room's row arrives some time after login, so this is polled until it is there.
  const findRoom = async () =>
    (await database.get('subscriptions').query().fetch()).find(
      ({ fname, name }) => (fname || name) === '福建门店联络群',
    );
  await until(findRoom);
  const { rid } = (await findRoom())!;

  // The terms travel through the store and not with the create action, so they have to be set
  // first. Zero days comes back as a link without an end.
  store.dispatch(inviteLinksSetParams({ days: 0, maxUses: 10 }));
  store.dispatch(inviteLinksCreate(rid));
  await until(() => getInvite()?.url);
  expect(getInvite()).toMatchObject({ maxUses: 10, uses: 0, expires: null });

  // Only the next call is refused. The link made before stays in the store, since a failed attempt
  // shows an alert and changes nothing else.
  await disturb(url, { call: CALL, status: 400, body: { success: false }, times: 1 });
  store.dispatch(inviteLinksCreate(rid));
  await until(() => showAlert.mock.calls.length);
  expect(showAlert).toHaveBeenCalledWith(expect.objectContaining({ message: '创建邀请出现错误!' }));
  expect(getInvite()?.url).toBeTruthy();

  // The screen closes before the server has answered: the next room's must not show this link.
  await disturb(url, { call: CALL, delay: 60_000, times: 1 });
  const before = (await getCalls(url, CALL)).length;
  store.dispatch(inviteLinksCreate(rid));
  // Clearing waits until the request has reached the server; otherwise the test would not show
  // that an answer under way is dropped.
  await until(async () => (await getCalls(url, CALL)).length > before);
  store.dispatch(inviteLinksClear());
  await calm(url);
  // Leaves a late answer time to show itself before the state is checked.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(getInvite()).toEqual({});
});

test('an invitation that could not be checked is offered again, and one that is over is not', async () => {
  const showAlert = jest.spyOn(alert, 'showAlert').mockReturnValue(0);
  // Spying again on the same function can return the earlier spy with its calls, and the wait for
  // the first alert would then end at once.
  showAlert.mockClear();
  const url = await openTestServer();
  await logIn(url);
  const check = 'POST validateInviteToken';
  await disturb(url, { call: check, status: 503 });
  store.dispatch(inviteLinksRequest('unknown'));
  await until(() => showAlert.mock.calls.length);
  const [{ title, buttons }] = showAlert.mock.lastCall!;
  expect(title).toBe('邀请暂时无法使用');
  // The last button confirms, which requests the same token once more.
  buttons!.at(-1)!.onPress!();
  await until(() => showAlert.mock.calls.length > 1);
  expect(showAlert.mock.lastCall![0].message).toBe('无效或过期的邀请 token');
  // One check for the first try and one for the retry: the alert about an invalid token starts no
  // third.
  expect(await getCalls(url, check)).toHaveLength(2);
});

test('an invitation takes in whoever logs in within the hour, and nobody later, also after a new start', async () => {
  const url = await openTestServer();
  const check = 'POST validateInviteToken';
  const openInvite = async (minutes: number, startsAnew: boolean) => {
    store.dispatch(selectServerRequest(url));
    await until(() => getContext()?.server === url && store.getState().server.connected);
    // The opening time is moved back: 50 minutes are 3,000,000 ms, within the limit of 3,600,000,
    // and 70 minutes are 4,200,000, beyond it.
    store.dispatch(inviteLinksSetToken('unknown', url, Date.now() - minutes * 60_000));
    if (!startsAnew) return;
    // Only what is stored is left of it.
    store.dispatch(inviteLinksClear());
    // Selecting the server again is what has the stored token read back. The pause below gives
    // that time to finish, also where an expired token is removed and no state shows it.
    store.dispatch(selectServerRequest(url));
    await until(() => !store.getState().server.loading);
    await new Promise((resolve) => setTimeout(resolve, 200));
  };
  const used: string[] = [];
  for (const minutes of [70, 50])
    for (const startsAnew of [false, true]) {
      await openInvite(minutes, startsAnew);
      const before = (await getCalls(url, check)).length;
      await logIn(url);
      // That no check is made can't be waited for, so each round gets the same half second.
      await new Promise((resolve) => setTimeout(resolve, 500));
      const isUsed = (await getCalls(url, check)).length > before;
      used.push(`${minutes} ${startsAnew} ${isUsed}`);
      // The next round has to log in anew, as only a login shows whether the invitation is used.
      await forgetSession(url);
      store.dispatch(appStart({ root: ROOT_OUTSIDE }));
    }
  // Age alone decides: whether the token was still in the store or came back from storage makes no
  // difference.
  expect(used).toEqual(['70 false false', '70 true false', '50 false true', '50 true true']);
});
