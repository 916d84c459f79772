/** @jest-environment node */
import { act, logIn, openTestServer, turn, until } from '@/sync/testSession';

import * as alert from '@/platform/alert';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';

import { becomeAvailable } from './askToBeAvailable';
import { findInquiry, takeVisitor } from './takeVisitor';

/**
 * No dialog appears: the test finds the buttons in the recorded call and presses one itself.
 */
const showAlert = jest.spyOn(alert, 'showAlert').mockReturnValue(0);

/** As the agent's other device does. */
const turnDuty = (url: string) => act(url, 'agent', 'method livechat:changeLivechatStatus', []);
const getDuty = () => store.getState().login.user.statusLivechat;

// The steps build on each other, and need two visitors in the queue at the start.
test('an agent whose duty changes on another device always knows of it, and gets to the visitors', async () => {
  const url = await openTestServer();
  const context = await logIn(url, 'agent');
  const { inquiries } = await context.client.getInquiriesQueued();
  const [first, second] = inquiries.map(({ rid }) => rid);

  // The duty changes between "down" and "restore", so the device has to learn of it after
  // connecting again.
  await turn(url, 'down');
  await turnDuty(url);
  await turn(url, 'restore');
  // Saves waiting for the connection to open by itself.
  context.client.login({ resume: store.getState().login.user.token }).catch(() => {});
  await until(() => getDuty() === 'not-available');

  // Not awaited yet, since it stays pending until the alert is answered.
  const taking = takeVisitor(context, first!);
  await until(() => showAlert.mock.calls.length);
  showAlert.mock.calls[0]![0].buttons!.find(({ style }) => style === 'destructive')!.onPress!();
  await expect(taking).resolves.toBe(true);
  await expect(findInquiry(context, first!)).resolves.toBeUndefined();
  await expect(takeVisitor(context, first!)).rejects.toThrow('Conversation_gone');

  // Nobody has told this device yet.
  store.dispatch(setUser({ statusLivechat: 'not-available' }));
  // The server still has the agent on duty here. Turning the status round without asking first
  // would end the duty and answer false.
  await expect(becomeAvailable()).resolves.toBe(true);
  await turnDuty(url);
  // Two separate changes would cancel each other out, so both calls have to share one.
  await expect(Promise.all([becomeAvailable(), becomeAvailable()])).resolves.toEqual([true, true]);
  await expect(takeVisitor(context, second!)).resolves.toBe(true);
});
