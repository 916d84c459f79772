/** @jest-environment node */
import { calm, disturb, logIn, openTestServer, until } from '../testSession';

import { store } from '@/store';
import { getInquiryQueueSelector, isOmnichannelStatusAvailable } from '@/store/selectors';

const QUEUE = 'stream-livechat-inquiry-queue-observer';

/**
 * The test server has three inquiries for this agent; off duty the selector gives another number.
 */
const hasLoaded = () => getInquiryQueueSelector(store.getState()).length === 3;

/** An agent who was available, and is so no more. */
async function logInOffDuty() {
  const url = await openTestServer();
  const { client } = await logIn(url, 'agent');
  await until(hasLoaded);
  // The call names no state but switches to the other one, so the agent must be known to be
  // available first.
  await client.changeLivechatStatus();
  await until(() => !hasLoaded());
  const askForDepartments = `GET livechat/agents/${store.getState().login.user.id}/departments`;
  return { url, client, askForDepartments };
}

test('visitors are seen whatever of it the server first fails to answer', async () => {
  const url = await openTestServer();
  // Set up before the login, because that already starts following the queue.
  await disturb(
    url,
    { call: `sub ${QUEUE}`, status: 500, times: 2 },
    { call: 'method livechat:getRoutingConfig', delay: 60_000 },
  );
  await logIn(url, 'agent');
  // The failure has to show in the store first; otherwise the test could pass without any trouble
  // met.
  await until(() => store.getState().inquiry.error instanceof Error);
  await until(hasLoaded);
  expect(store.getState().inquiry.error).toEqual({});
});

test.each([
  ['refused', { status: 403 }],
  ['never answered', { delay: 60_000 }],
])('visitors are seen where the question for the departments is %s', async (_, trouble) => {
  const { url, client, askForDepartments } = await logInOffDuty();
  // Repeated, so that asking again meets the same trouble.
  await disturb(url, { call: askForDepartments, ...trouble, times: 9 });
  await client.changeLivechatStatus();
  await until(hasLoaded);
});

test('an agent hears of the queue while available, and not after a change of mind', async () => {
  const { url, client, askForDepartments } = await logInOffDuty();
  const subscribe = jest.spyOn(client, 'subscribe');
  const heard = () => subscribe.mock.calls.filter(([stream]) => stream === QUEUE);
  const ask = jest.spyOn(client, 'getAgentDepartments');
  // Only the first question is held back; the one after the last change of status gets its answer.
  await disturb(url, { call: askForDepartments, delay: 60_000, times: 1 });
  await client.changeLivechatStatus();
  await until(() => ask.mock.calls.length === 1);
  // Takes the agent off duty again while the departments are still awaited.
  await client.changeLivechatStatus();
  await until(() => !isOmnichannelStatusAvailable(store.getState().login.user));
  await calm(url);
  await ask.mock.results[0]!.value;
  // That nothing happens can't be polled for, so a wrong subscription gets a moment to show
  // itself.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(heard()).toEqual([]);

  await client.changeLivechatStatus();
  await until(hasLoaded);
  // Both come from the last change, as there were none before it.
  expect(heard()).toHaveLength(2);
});
