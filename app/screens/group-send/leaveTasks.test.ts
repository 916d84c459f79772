/*
 * Leaves one unfinished text and one unfinished file behind and checks who is told about it. The
 * cases differ in the current context and the stored user id, which decide between a plain title,
 * the name of the server and silence.
 */
import i18n from '@/i18n';
import * as alerts from '@/platform/alert';
import { type ServerContext, setContext } from '@/sync/context';
import type { GroupSend } from '@/sync/groupSend/groupSend';
import * as storedSession from '@/sync/session/storedSession';

import { leaveTasks } from './leaveTasks';

const context = { server: 'https://chat.example.com' } as ServerContext;
const rooms = ['方海', '罗毅', '许萌'].map((name) => ({ rid: name, name, t: 'd' as const }));
const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);

/** The first has got it. */
const send = {
  read: () => ({ successCount: 1, failed: [], progress: 0 }),
  stop() {},
  finished: Promise.resolve(rooms.slice(1)),
} as unknown as GroupSend;

const notReceived = { message: i18n.t('Not_received_by', { names: '罗毅, 许萌' }) };
const textFailed = { message: i18n.t('Group_text_failed', { n: 2, names: '罗毅, 许萌' }) };

// A null user id stands for the logout, after which no title and thus no alert is expected.
test.each<[string, ServerContext | undefined, string | null, string | undefined]>([
  ['in the same workspace', context, 'me', i18n.t('Oops')],
  ['from another workspace, with the name of the former', undefined, 'me', 'chat.example.com'],
  ['not after a logout', undefined, null, undefined],
])('whom a group send did not reach is told %s', async (_name, present, userId, title) => {
  setContext(present);
  showAlert.mockClear();
  jest.spyOn(storedSession, 'readUserId').mockResolvedValue(userId);
  // Both tasks have reached one room of three, so each alert names the other two.
  leaveTasks(context, [{ text: '明天放假', send }], rooms);
  leaveTasks(context, [{ file: {} as never, send }], rooms);
  // `leaveTasks` returns before its alerts are shown. A timer runs after the pending promise
  // callbacks, so they have been raised by then.
  await new Promise((resolve) => setTimeout(resolve, 0));
  const told = title
    ? [notReceived, textFailed].map((each) => expect.objectContaining({ ...each, title }))
    : [];
  // The order of the two alerts is left open. An empty expectation matches anything, so for the
  // logout the count below is the real check.
  expect(showAlert.mock.calls.flat()).toEqual(expect.arrayContaining(told));
  expect(showAlert).toHaveBeenCalledTimes(told.length);
});
