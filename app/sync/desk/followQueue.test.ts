/** @jest-environment node */
import { calm, disturb, logIn, openTestServer, until } from '../testSession';

import { store } from '@/store';
import { getInquiryQueueSelector, isOmnichannelStatusAvailable } from '@/store/selectors';

const QUEUE = 'stream-livechat-inquiry-queue-observer';

test('visitors are seen whatever of it the server first fails to answer', async () => {
  const url = await openTestServer();
  await disturb(
    url,
    { call: `sub ${QUEUE}`, status: 500, times: 2 },
    { call: 'method livechat:getRoutingConfig', delay: 60_000 },
  );
  await logIn(url, 'agent');
  await until(() => store.getState().inquiry.error instanceof Error);
  await until(() => getInquiryQueueSelector(store.getState()).length === 3);
  expect(store.getState().inquiry.error).toEqual({});
});

test('an agent hears of the queue while available, and not after a change of mind', async () => {
  const url = await openTestServer();
  const { client } = await logIn(url, 'agent');
  const hasLoaded = () => getInquiryQueueSelector(store.getState()).length === 3;
  await until(hasLoaded);
  await client.changeLivechatStatus();
  await until(() => !hasLoaded());

  const subscribe = jest.spyOn(client, 'subscribe');
  const heard = () => subscribe.mock.calls.filter(([stream]) => stream === QUEUE);
  const ask = jest.spyOn(client, 'getAgentDepartments');
  const call = `GET livechat/agents/${store.getState().login.user.id}/departments`;
  await disturb(url, { call, delay: 60_000, times: 1 });
  await client.changeLivechatStatus();
  await until(() => ask.mock.calls.length === 1);
  await client.changeLivechatStatus();
  await until(() => !isOmnichannelStatusAvailable(store.getState().login.user));
  await calm(url);
  await ask.mock.results[0]!.value;
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(heard()).toEqual([]);

  await client.changeLivechatStatus();
  await until(hasLoaded);
  expect(heard()).toHaveLength(2);
});
