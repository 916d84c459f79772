/** @jest-environment node */
import { act, changeSettings, getCalls, logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { store } from '@/store';

import type { ServerContext } from '../context';
import { getSubscriptionByRoomId } from '../rooms/lookups';
import { findSecrecy, resendMessage, sendInClear, sendMessage } from '.';

// Each case makes encrypting impossible in its own way, and names the obstacle that findSecrecy
// must then report.
test.each([
  {
    obstacle: 'Encryption_off',
    async prevent(url: string) {
      await changeSettings(url, { E2E_Enable: false });
      await until(() => !store.getState().encryption.enabled);
    },
  },
  {
    obstacle: 'Encryption_awaits_key',
    async prevent(url: string, context: ServerContext, rid: string) {
      await act(url, 'second', 'POST e2e.setRoomKeyID', { rid, keyID: 'eyJrdHkiOiJv' });
      // The row has to hold the new key id before anything is sent, or the message might still
      // leave encrypted.
      await until(async () => (await getSubscriptionByRoomId(context, rid))?.e2eKeyId);
    },
  },
])('a secret text leaves in clear only from a free room and at a press: $obstacle', async (given) => {
  const { obstacle, prevent } = given;
  const url = await openTestServer();
  await changeSettings(url, { E2E_Enable: true });
  const context = await logIn(url);
  const { client, database } = context;
  await until(() => store.getState().encryption.enabled);
  const room = { name: 'secrets', users: ['second'], type: true, encrypted: true };
  await client.createChannel({ ...room, readOnly: false, broadcast: false });
  const findRoom = async () =>
    (await database.get('subscriptions').query(Q.where('name', 'secrets')).fetch())[0];
  await until(async () => (await findRoom())?.encrypted);
  const { rid } = (await findRoom())!;

  await prevent(url, context, rid);
  expect(await sendMessage(context, { rid, msg: '秘密' })).toBe(false);
  const [message] = await database.get('messages').query(Q.where('msg', '秘密')).fetch();
  const sent = () => getCalls(url, 'POST chat.sendMessage');
  expect(await findSecrecy(context, message!)).toEqual({ obstacle, isRoomFree: false });
  // The server still calls the room encrypted, so the message keeps its secret type and is merely
  // tried again, which fails as before.
  expect(await sendInClear(context, message!)).toBe(false);
  expect(await sent()).toEqual([]);

  await client.saveRoomSettings(rid, { encrypted: false });
  await until(async () => !(await findRoom())?.encrypted);
  // A free room alone changes nothing: an ordinary retry leaves the message secret, and it still
  // can't be encrypted.
  expect(await resendMessage(context, message!)).toBe(false);
  expect(await findSecrecy(context, message!)).toEqual({ obstacle, isRoomFree: true });
  expect(await sent()).toEqual([]);
  expect(await sendInClear(context, message!)).toBe(true);
  // The only call of the whole test, under the id the message had from the start and without an
  // encrypted type.
  expect(await sent()).toEqual([{ message: { _id: message!.id, rid, msg: '秘密' } }]);
  // The record fetched before is updated in place, so it shows the cleared fields without being
  // read again.
  expect(message).toMatchObject({ t: null, e2e: null });
});
