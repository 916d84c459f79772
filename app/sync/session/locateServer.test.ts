/** @jest-environment node */
import { logIn, openTestServer, turn, until } from '../testSession';

import { hasMemberServices } from '@/client/operations/membership';
import { operatorServer, recallOperatorServer } from '@/client/operatorServer';
import { openGateway } from '@/client/testNetwork';
import { NavigationService } from '@/navigation/NavigationService';
import * as buildSettings from '@/platform/buildSettings';
import { store } from '@/store';
import { appInit, ROOT_INSIDE, ROOT_OUTSIDE } from '@/store/actions/app';
import { deepLinkingOpen } from '@/store/actions/deepLinking';
import { logout } from '@/store/actions/login';
import { selectServerRequest, serverRequest } from '@/store/actions/server';

import { getContext } from '../context';

// Jest hoists this call above the imports, so whatever they load already gets the empty object in
// place of the real conference module.
jest.mock('@/platform/conference', () => ({ conference: {} }));
jest.spyOn(NavigationService, 'navigate').mockImplementation();

const isInside = () => store.getState().app.root === ROOT_INSIDE;

test("where the operator's address leads to is the operator's, and stays so for whoever is logged in there", async () => {
  const [first, second, other] = [await openTestServer(), await openTestServer(), await openTestServer()];
  const gateway = await openGateway(first);
  jest.replaceProperty(buildSettings, 'BASE_API_URL', gateway.url);
  // Asks for the gateway's address each time, never for the server itself. The context shows where
  // that led, and the wait for the connection keeps the next step from running too early.
  const enter = async (server: string) => {
    store.dispatch(serverRequest(gateway.url));
    await until(() => getContext()?.server === server && store.getState().server.connected);
  };
  // The app's first start is by an invitation, which names where the server really is.
  store.dispatch(deepLinkingOpen({ host: new URL(first).host, path: 'invite/x7' }));
  await until(() => store.getState().app.root === ROOT_OUTSIDE);
  expect(store.getState().inviteLinks).toMatchObject({ token: 'x7', server: first });
  // Nobody was logged in at the former operator's server, so following the gateway made the first
  // server the operator's.
  expect(hasMemberServices({ server: first })).toBe(true);
  await enter(first);
  expect(hasMemberServices({ server: other })).toBe(false);
  await logIn(first);

  // The gateway now leads elsewhere, but the login on the first server still exists.
  // followOperator therefore keeps the first: the second can be entered, yet doesn't count as the
  // operator's.
  gateway.goal = second;
  await enter(second);
  expect(hasMemberServices({ server: second })).toBe(false);

  // A link may name the address that everybody knows.
  await turn(first, 'down');
  // The link names the gateway, whose goal is still the second server. It has to open the first
  // one all the same, from the stored session, as that server is down.
  store.dispatch(deepLinkingOpen({ host: new URL(gateway.url).host }));
  await until(() => getContext()?.server === first && isInside());
  store.dispatch(selectServerRequest(other));
  await until(() => getContext()?.server === other);
  // A new start, without a connection.
  await recallOperatorServer();
  expect(operatorServer()).toBe(first);
  store.dispatch(appInit());
  await until(() => getContext()?.server === first && isInside());

  // With the login gone, nothing holds the operator's address to the first server any more, so the
  // next entry through the gateway moves it to the second.
  store.dispatch(logout());
  await until(() => store.getState().app.root === ROOT_OUTSIDE);
  await enter(second);
  expect(operatorServer()).toBe(second);
  gateway.close();
});
