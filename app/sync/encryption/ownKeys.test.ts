/** @jest-environment node */
import { act, disturb, logIn, logOutEverywhere, openTestServer, changeSettings, until } from '../testSession';

import { pause } from '@/lib/pause';
import { PreferenceStore } from '@/lib/preferenceStore';
import { E2E_NEEDS_PASSWORD, E2E_PRIVATE_KEY, E2E_PUBLIC_KEY } from '@/lib/storageKeys';
import { Failure } from '@/platform/failure';
import { instantStore } from '@/platform/instantStore';
import { store } from '@/store';
import { encryptionSetBanner } from '@/store/actions/encryption';

import { getEncryption } from './Encryption';
import {
  changePassword,
  confirmPassword,
  followOtherPages,
  forgetGeneratedPassword,
  isPasswordUnsaved,
  readGeneratedPassword,
  unlockKeys,
} from './ownKeys';
import { decodePrivateKey, encodePrivateKey } from './password';
import vector from './testVector.json';

const state = () => store.getState().encryption;

/** Logged in on the first device, with a password that isn't saved yet. */
async function enter() {
  const url = await openTestServer();
  await changeSettings(url, { E2E_Enable: true });
  const context = await logIn(url);
  // On a first login both hold only after the new keys were uploaded, so the tests can count on
  // the server having them.
  await until(() => state().banner === 'SAVE_PASSWORD' && state().enabled);
  return { url, context, id: store.getState().login.user.id! };
}

/** Has the user make other keys on another device. */
async function resetElsewhere(url: string, id: string, password: string) {
  // The vector's key pair serves as the other device's, since its modulus differs from that of the
  // generated one. It is encoded again because the user's id is part of the encoding.
  const privateKey = await decodePrivateKey(vector.private_key, vector.password, vector.userId);
  const private_key = await encodePrivateKey(privateKey, password, id);
  const keys = { public_key: vector.public_key, private_key };
  await act(url, 'demo', 'POST e2e.setUserPublicAndPrivateKeys', keys);
}

test('a password is offered for saving only while it opens what the server has', async () => {
  const { url, context, id } = await enter();
  expect(await confirmPassword(context)).toBe(await readGeneratedPassword(url));
  expect(await isPasswordUnsaved(context)).toBe(true);
  // Whoever asks has pressed a button.
  await disturb(url, { call: 'GET e2e.fetchMyKeys', delay: 3000, times: 1 });
  // The server's answer takes 3000 ms, but isPasswordUnsaved waits 500 ms at most and then goes by
  // what is stored. Had it waited for the server, the pause of 1500 ms would win and give
  // undefined.
  expect(await Promise.race([isPasswordUnsaved(context), pause(1500)])).toBe(true);

  await resetElsewhere(url, id, 'elsewhere');
  await disturb(url, { call: 'GET e2e.fetchMyKeys', status: 503, body: {}, times: 1 });
  // confirmPassword first lets the delayed look from above end, then asks by itself and meets the
  // 503. It must fail here, as it can't tell whether the password still opens the keys.
  await expect(confirmPassword(context)).rejects.toThrow();
  // This look reaches the server and finds another public key there. From then on the stored note
  // asks for the password, which outranks the generated one that is still kept.
  expect(await isPasswordUnsaved(context)).toBe(false);
  expect(await confirmPassword(context)).toBeNull();
  expect(state()).toEqual({ enabled: false, banner: 'REQUEST_PASSWORD' });

  expect(await unlockKeys(context, id, 'else where')).toBe(false);
  // The text is tried as it stands and then trimmed. That removes the blanks around it, but not
  // the one inside 'else where'.
  expect(await unlockKeys(context, id, ' elsewhere\n')).toBe(true);
  expect([state(), await confirmPassword(context)]).toEqual([{ enabled: true, banner: null }, null]);
  await logOutEverywhere();
});

test('keys rest while the server has encryption switched off, though the user is asked about their password', async () => {
  const { url, context } = await enter();
  const encryption = getEncryption(context);
  await changeSettings(url, { E2E_Enable: false });
  // Switching off empties the state, banner included, but leaves the stored keys and the generated
  // password alone. That is why the next check still finds a password to save.
  await until(() => !state().enabled && !state().banner);
  expect(await isPasswordUnsaved(context)).toBe(true);
  // Asking about the password ran a whole setup, which must not have loaded the keys while the
  // setting is off.
  expect(encryption.hasKeys).toBe(false);
  await changeSettings(url, { E2E_Enable: true });
  await until(() => state().enabled);
  expect([encryption.hasKeys, state().banner]).toEqual([true, 'SAVE_PASSWORD']);
  await logOutEverywhere();
});

test('a password whose change was confirmed to nobody counts once the server has it', async () => {
  const { url, context, id } = await enter();
  const generated = await readGeneratedPassword(url);
  const { client } = context;
  const { e2eSetUserPublicAndPrivateKeys } = client;
  // Stands in for an upload whose answer never arrives: it fails each time, whether or not the
  // server took the keys (isDone). Without isAsked the following question to the server fails too.
  // That disturbance is set up only here, after changePassword has made its first fetch, so it
  // hits the check that comes after the upload.
  const change = (password: string, { isDone = true, isAsked = true }) => {
    client.e2eSetUserPublicAndPrivateKeys = async (...keys) => {
      if (isDone) await e2eSetUserPublicAndPrivateKeys(...keys);
      if (!isAsked) await disturb(url, { call: 'GET e2e.fetchMyKeys', status: 503, body: {}, times: 1 });
      throw new Failure('Answer_missing');
    };
    return changePassword(context, id, password);
  };
  // The server still has the keys under the generated password, so 'first' doesn't open them and
  // the error is passed on.
  await expect(change('first', { isDone: false })).rejects.toThrow('Answer_missing');
  expect(await confirmPassword(context)).toBe(generated);

  // The change did reach the server, but the check met the 503, so the outcome counts as unknown
  // and is reported as a failure.
  await expect(change('second', { isAsked: false })).rejects.toThrow('Answer_missing');
  // The next look finds that the generated password no longer opens the server's keys, and drops
  // it.
  expect(await isPasswordUnsaved(context)).toBe(false);

  // Here the check succeeds: the keys open with 'third', so the lost answer is no failure.
  await change('third', {});
  expect(await unlockKeys(context, id, 'third')).toBe(true);
  await logOutEverywhere();
});

test('what another page of the browser did with the keys counts in this one', async () => {
  const { url, context, id } = await enter();
  const follow = jest.spyOn(instantStore, 'follow');
  followOtherPages();
  // Takes the callback out of the spy, so that the test can call it whenever another page would
  // have changed something.
  const [prefix, hear] = follow.mock.calls[0]!;

  // It has saved the password …
  const tell = jest.spyOn(instantStore, 'set');
  await forgetGeneratedPassword(url);
  expect(tell).toHaveBeenCalledWith(expect.stringContaining(prefix), expect.anything());
  // forgetGeneratedPassword has cleared the banner in this page as well. It is put back, so that
  // hear has something to correct.
  store.dispatch(encryptionSetBanner('SAVE_PASSWORD'));
  hear();
  await until(() => state().enabled && !state().banner);

  // … has heard that the keys were replaced …
  const keep = (name: string, value: string) => PreferenceStore.setStringAsync(`${url}-${name}`, value);
  await resetElsewhere(url, id, 'elsewhere');
  // Written straight to the storage, as another page would do it. The state of this page doesn't
  // change until hear is called.
  await PreferenceStore.setBoolAsync(`${url}-${E2E_NEEDS_PASSWORD}`, true);
  hear();
  await until(() => state().banner === 'REQUEST_PASSWORD');

  // … and has opened the new ones.
  await keep(E2E_PUBLIC_KEY, vector.public_key);
  await keep(E2E_PRIVATE_KEY, await decodePrivateKey(vector.private_key, vector.password, vector.userId));
  // Cleared before hear is called: while the note stands, the callback asks for the password and
  // never gets to the stored keys.
  await PreferenceStore.setBoolAsync(`${url}-${E2E_NEEDS_PASSWORD}`, false);
  hear();
  await until(() => state().enabled && !state().banner);
  // The stored public key now matches the server's, so the look doesn't ask for a password again,
  // and no generated one is left to offer.
  expect(await confirmPassword(context)).toBeNull();
  await logOutEverywhere();
});
