/** @jest-environment node */
import { changeSettings, getCalls, logIn, openTestServer, until } from '../testSession';

import { Q } from '@nozbe/watermelondb';

import { findRecord } from '@/database';
import { store } from '@/store';

import { getEncryption } from '../encryption/Encryption';
import { findSecrecy, resendMessage, sendInClear, sendMessage } from '.';

test('what was written in secret leaves in clear only once its room is free and its author says so', async () => {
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

  await changeSettings(url, { E2E_Enable: false });
  await until(async () => !(await findRecord(database.get('settings'), 'E2E_Enable'))?.valueAsBoolean);
  // As at the next start.
  getEncryption(context).stop();
  expect(await sendMessage(context, { rid, msg: '秘密' })).toBe(false);
  const [message] = await database.get('messages').query(Q.where('msg', '秘密')).fetch();
  const sent = () => getCalls(url, 'POST chat.sendMessage');
  expect(await findSecrecy(context, message!)).toEqual({ obstacle: 'Encryption_off', isRoomFree: false });
  expect(await sendInClear(context, message!)).toBe(false);
  expect(await sent()).toEqual([]);

  await client.saveRoomSettings(rid, { encrypted: false });
  await until(async () => !(await findRoom())?.encrypted);
  expect(await resendMessage(context, message!)).toBe(false);
  expect(await findSecrecy(context, message!)).toEqual({ obstacle: 'Encryption_off', isRoomFree: true });
  expect(await sent()).toEqual([]);
  expect(await sendInClear(context, message!)).toBe(true);
  expect(await sent()).toEqual([{ message: { _id: message!.id, rid, msg: '秘密' } }]);
  expect(message).toMatchObject({ t: null, e2e: null });
});
