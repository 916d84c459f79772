/** @jest-environment node */
import { disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { saveNotificationPreference } from './notificationPreferences';

const CALL = 'POST rooms.saveNotification';

test('a choice holds at once, and what the server refuses gives way to what it has', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const rooms = context.database.get('subscriptions');
  // The rooms arrive some time after the login, and before that the fetch below would give no
  // record to work with.
  await until(async () => (await rooms.query().fetchCount()) > 0);
  const [room] = await rooms.query().fetch();
  const save = (field: Parameters<typeof saveNotificationPreference>[2], value: string | boolean) =>
    saveNotificationPreference(context, room!, field, value);

  await disturb(url, { call: CALL, delay: 300 });
  const muting = save('disableNotifications', true);
  await until(() => room!.disableNotifications);
  await muting;
  expect(room!.disableNotifications).toBe(true);
  // A boolean goes out as a digit in a string: toRequest turns true into 1 and then into '1'.
  expect(await getCalls(url, CALL)).toEqual([
    { roomId: room!.id, notifications: { disableNotifications: '1' } },
  ]);

  const refusal = { call: CALL, status: 400, body: { success: false } };
  await disturb(url, refusal);
  await save('disableNotifications', false);
  // The switch was on from the step before, so the refused false gives way to true.
  expect(room!.disableNotifications).toBe(true);

  // A later choice outlives the refusal of an earlier one, and when both are refused neither stays.
  await disturb(url, { ...refusal, delay: 300 });
  await Promise.all([save('emailNotifications', 'all'), save('emailNotifications', 'nothing')]);
  expect(room!.emailNotifications).toBe('nothing');
  // Both are refused now, so the field has to return to the 'nothing' that was accepted last.
  // Going back to 'all', which was merely the choice before 'mentions', would be wrong.
  await disturb(url, { ...refusal, times: 2 });
  await Promise.all([save('emailNotifications', 'all'), save('emailNotifications', 'mentions')]);
  expect(room!.emailNotifications).toBe('nothing');
});
