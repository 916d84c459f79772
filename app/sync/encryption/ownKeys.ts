import { Cancelled, isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { pause } from '@/lib/pause';
import { PreferenceStore } from '@/lib/preferenceStore';
import {
  E2E_NEEDS_PASSWORD,
  E2E_PRIVATE_KEY,
  E2E_PUBLIC_KEY,
  E2E_PUBLISHED,
  E2E_RANDOM_PASSWORD_KEY,
} from '@/lib/storageKeys';
import { instantStore } from '@/platform/instantStore';
import { runInOnePage } from '@/platform/onePage';
import { store } from '@/store';
import { encryptionInit, encryptionSet, encryptionSetBanner } from '@/store/actions/encryption';
import type { EncryptionBanner } from '@/store/types';

import { getContext, isCurrent, type ServerContext } from '../context';
import { findServerRecord } from '../session/storedSession';
import { carryRoomKeys, type KeyTexts } from './carryRoomKeys';
import { generatePrivateKey, importPrivateKey, publicHalf } from './cipher';
import { getEncryption } from './Encryption';
import { decodePrivateKey, encodePrivateKey, randomPassword } from './password';

const publicTextOf = (privateKey: string) => JSON.stringify(publicHalf(JSON.parse(privateKey)));

const CHANGED = 'encryption-changed';

/** The pages of a browser share what is stored here, and each goes on with what it has read of it. */
function tellOtherPages() {
  instantStore.set(CHANGED, '');
  instantStore.remove(CHANGED);
}

/** One job at a time: what the server is compared with must not change meanwhile. */
const runAlone = <T>(server: string, job: () => Promise<T>) => runInOnePage(`${server}-encryption`, job);

const publishedKey = (server: string) => `${server}-${E2E_PUBLISHED}`;

/**
 * Whether the server has had the keys of this device. If it has none any more, they were reset. While it hasn't confirmed them
 * they may still be on their way: others made meanwhile would be replaced by them, under a password that nobody has any more.
 */
const readPublished = (server: string) => PreferenceStore.getBoolAsync(publishedKey(server));
export const notePublished = (server: string, isPublished: boolean) =>
  PreferenceStore.setBoolAsync(publishedKey(server), isPublished);

const passwordKey = (server: string) => `${server}-${E2E_RANDOM_PASSWORD_KEY}`;

/** The password that was made for the user, until the user has saved it. It may have been changed on another device. */
export const readGeneratedPassword = (server: string) => PreferenceStore.getStringAsync(passwordKey(server));

/** The user has the password, or another one. */
export async function forgetGeneratedPassword(server: string) {
  await PreferenceStore.removeItem(passwordKey(server));
  store.dispatch(encryptionSetBanner());
  tellOtherPages();
}

const needsPasswordKey = (server: string) => `${server}-${E2E_NEEDS_PASSWORD}`;

/** Whether the server's keys wait for their password, by its last word. */
const readNeedsPassword = (server: string) => PreferenceStore.getBoolAsync(needsPasswordKey(server));

async function noteNeedsPassword(server: string, isNeeded: boolean) {
  if (isNeeded === !!(await readNeedsPassword(server))) return;
  await PreferenceStore.setBoolAsync(needsPasswordKey(server), isNeeded);
  tellOtherPages();
}

/** What the user has to do for the keys, as far as this device knows. */
async function findBanner(server: string): Promise<EncryptionBanner> {
  if (await readNeedsPassword(server)) return 'REQUEST_PASSWORD';
  return (await readGeneratedPassword(server)) ? 'SAVE_PASSWORD' : null;
}

/** Has the banner stand from the start: one that waits for the server pushes the rooms away under a finger. */
export async function showKnownBanner(context: ServerContext) {
  const { server } = context;
  const [record, banner] = await Promise.all([findServerRecord(server), findBanner(server)]);
  if (!banner || !record?.E2E_Enable || !store.getState().login.user.id) return;
  if (isCurrent(context) && !getEncryption(context).isSettled) store.dispatch(encryptionSetBanner(banner));
}

async function createRandomPassword(server: string): Promise<string> {
  const password = randomPassword();
  await PreferenceStore.setStringAsync(passwordKey(server), password);
  tellOtherPages();
  return password;
}

async function readStoredKeys(server: string): Promise<KeyTexts | undefined> {
  const [publicKey, privateKey] = await Promise.all(
    [E2E_PUBLIC_KEY, E2E_PRIVATE_KEY].map((key) => PreferenceStore.getStringAsync(`${server}-${key}`)),
  );
  if (!privateKey) return undefined;
  return { privateKey, publicKey: publicKey ?? publicTextOf(privateKey) };
}

/** The private key in clear, or nothing where the password is not the one it was encoded with. */
async function tryPassword(encoded: string, password: string, userId: string): Promise<string | undefined> {
  try {
    const privateKey = await decodePrivateKey(encoded, password, userId);
    // What a wrong password makes of it may look like a text.
    await importPrivateKey(JSON.parse(privateKey));
    return privateKey;
  } catch {
    return undefined;
  }
}

async function persistKeys(context: ServerContext, keys: KeyTexts, isPublished: boolean) {
  const { server } = context;
  // Whoever has logged out meanwhile leaves nothing behind.
  if (!isCurrent(context)) throw new Cancelled();
  await carryRoomKeys(context, keys, await readStoredKeys(server));
  await notePublished(server, isPublished);
  await PreferenceStore.setStringAsync(`${server}-${E2E_PUBLIC_KEY}`, keys.publicKey);
  await PreferenceStore.setStringAsync(`${server}-${E2E_PRIVATE_KEY}`, keys.privateKey);
}

/** By the server's last word. The keys stay here then, and so does what the user has yet to save. */
const isSwitchedOff = () => store.getState().settings.E2E_Enable === false;

/** Encrypts and decrypts with these keys from now on. */
async function start(context: ServerContext, userId: string, { publicKey, privateKey }: KeyTexts) {
  const imported = await importPrivateKey(JSON.parse(privateKey));
  const banner = await findBanner(context.server);
  if (!isCurrent(context)) throw new Cancelled();
  const isOn = !isSwitchedOff();
  if (isOn)
    getEncryption(context).initialize({ userId, privateKey: imported, publicKey: JSON.parse(publicKey) });
  store.dispatch(encryptionSet(isOn, banner));
}

/** The keys of this device count no more, and those of the server are closed to it. */
function awaitPassword(context: ServerContext) {
  getEncryption(context).awaitPassword();
  if (isCurrent(context)) store.dispatch(encryptionSet(false, 'REQUEST_PASSWORD'));
}

async function takeUpStored(context: ServerContext, userId: string) {
  const { server } = context;
  // Its outcome may be older than what is stored by now.
  await getEncryption(context).settingUp?.catch(() => {});
  if (await readNeedsPassword(server)) return awaitPassword(context);
  const stored = await readStoredKeys(server);
  if (stored) await start(context, userId, stored);
}

/** A password that was entered or saved in another page of this browser is asked for no more in this one. */
export const followOtherPages = () =>
  instantStore.follow(CHANGED, () => {
    const context = getContext();
    const { id } = store.getState().login.user;
    if (context && id) takeUpStored(context, id).catch(logError);
  });

/** Hands the keys to the server, the private one under a password. */
async function upload({ server, client }: ServerContext, userId: string, keys: KeyTexts, password: string) {
  const encoded = await encodePrivateKey(keys.privateKey, password, userId);
  await client.e2eSetUserPublicAndPrivateKeys(keys.publicKey, encoded);
  await notePublished(server, true);
}

async function publish(context: ServerContext, userId: string, keys: KeyTexts) {
  const { server, client } = context;
  await upload(
    context,
    userId,
    keys,
    (await readGeneratedPassword(server)) ?? (await createRandomPassword(server)),
  );
  // The members of encrypted rooms hand over the keys of those; each room asks again by itself.
  client.e2eRequestSubscriptionKeys().catch(logError);
}

async function createKeys(context: ServerContext): Promise<KeyTexts> {
  const privateKey = JSON.stringify(await generatePrivateKey());
  const keys = { privateKey, publicKey: publicTextOf(privateKey) };
  // Kept first: should they not reach the server now, they do so at the next login.
  await persistKeys(context, keys, false);
  await PreferenceStore.removeItem(passwordKey(context.server));
  return keys;
}

/** It may have been changed on another device. To save the old one would be of no use. */
async function dropOutdatedPassword(server: string, userId: string, encoded: string) {
  const password = await readGeneratedPassword(server);
  if (password && !(await tryPassword(encoded, password, userId))) await forgetGeneratedPassword(server);
}

/** The user has other keys by now, made on another device. */
const isReplaced = (stored: KeyTexts, published: { publicKey?: string }) =>
  !!published.publicKey && JSON.parse(stored.publicKey).n !== JSON.parse(published.publicKey).n;

/** Other devices that have made keys in the same moment have published theirs by then. */
const LOOK_AGAIN_AFTER = 3000;

/** Somebody waits for it. */
const LONGEST_LOOK = 500;

/** Compares what this device holds with what the server does. Only where neither has keys new ones are made. */
async function settleWithServer(context: ServerContext, userId: string) {
  const { server, client } = context;
  let published = await client.e2eFetchMyKeys();
  let stored = await readStoredKeys(server);
  // What was reset on another device must not come back.
  const isReset = !!stored && !published.privateKey && !!(await readPublished(server));
  if (!published.privateKey && (!stored || isReset)) {
    stored = await createKeys(context);
    // That takes a while, and another device may have been faster.
    published = await client.e2eFetchMyKeys();
  }
  if (published.privateKey && (!stored || isReplaced(stored, published))) {
    awaitPassword(context);
    await noteNeedsPassword(server, true);
    return;
  }
  await noteNeedsPassword(server, false);
  if (published.privateKey) {
    await notePublished(server, true);
    await dropOutdatedPassword(server, userId, published.privateKey);
  } else {
    await publish(context, userId, stored!);
    setTimeout(() => {
      if (isCurrent(context) && getEncryption(context).isSettled) setUpKeys(context, userId).catch(logError);
    }, LOOK_AGAIN_AFTER);
  }
  // Another page may have stored them since this one began with others.
  await start(context, userId, stored!);
}

async function setUp(context: ServerContext, userId: string) {
  const encryption = getEncryption(context);
  if (!encryption.isSettled) {
    const stored = await readStoredKeys(context.server);
    // To read, nobody has to wait for the server.
    if (stored) await start(context, userId, stored);
  }
  await runAlone(context.server, () => settleWithServer(context, userId));
  encryption.isSettled = !isSwitchedOff();
}

/** Brings the user's keys in place. Whoever asks while this is under way gets the same outcome. */
export function setUpKeys(context: ServerContext, userId: string): Promise<void> {
  const encryption = getEncryption(context);
  encryption.settingUp ??= setUp(context, userId).finally(() => (encryption.settingUp = undefined));
  return encryption.settingUp;
}

/**
 * To be called after each login, also that of a renewed connection: has the user's keys set up, or finds out whether another
 * device has changed them or their password.
 */
export function startEncryption(context: ServerContext) {
  const { isSettled, hasKeys, settingUp } = getEncryption(context);
  const { id } = store.getState().login.user;
  if (settingUp) return;
  // What is shown of the keys holds until the answer.
  if (id && (isSettled || hasKeys)) setUpKeys(context, id).catch(logError);
  else store.dispatch(encryptionInit());
}

/**
 * The password that the user has yet to save, once the server has confirmed that it opens their keys: whoever writes an outdated
 * one over the right one is locked out.
 */
export async function confirmPassword(context: ServerContext): Promise<string | null> {
  const { id } = store.getState().login.user;
  // It may have asked before another device was done.
  await getEncryption(context).settingUp?.catch(() => {});
  if (id) await setUpKeys(context, id);
  const isUnsaved = (await findBanner(context.server)) === 'SAVE_PASSWORD';
  return isUnsaved ? readGeneratedPassword(context.server) : null;
}

/** Whether the user has yet to save a password. A server that doesn't answer soon leaves it at what this device knows. */
export async function isPasswordUnsaved(context: ServerContext): Promise<boolean> {
  const isUnsaved = async () => (await findBanner(context.server)) === 'SAVE_PASSWORD';
  if (!(await isUnsaved())) return false;
  await Promise.race([confirmPassword(context), pause(LONGEST_LOOK)]).catch(logError);
  return isUnsaved();
}

/** What is copied often brings blanks along, and a password may also have some. */
const tryPasted = async (encoded: string, password: string, userId: string) =>
  (await tryPassword(encoded, password, userId)) ?? (await tryPassword(encoded, password.trim(), userId));

/** Opens the keys that the server holds. Answers whether it was the right password. */
export async function unlockKeys(context: ServerContext, userId: string, password: string): Promise<boolean> {
  const { publicKey, privateKey: encoded } = await context.client.e2eFetchMyKeys();
  const privateKey = encoded && (await tryPasted(encoded, password, userId));
  if (!privateKey) return false;
  const keys = { privateKey, publicKey: publicKey ?? publicTextOf(privateKey) };
  await runAlone(context.server, async () => {
    await persistKeys(context, keys, true);
    await noteNeedsPassword(context.server, false);
  });
  await forgetGeneratedPassword(context.server);
  await start(context, userId, keys);
  return true;
}

/** Whether the server's keys have this password; false also where it doesn't say. */
async function isProtectedBy({ client }: ServerContext, userId: string, password: string): Promise<boolean> {
  const { privateKey } = await client.e2eFetchMyKeys().catch(() => ({ privateKey: undefined }));
  return !!privateKey && (await tryPassword(privateKey, password, userId)) !== undefined;
}

/** Protects the private key by another password. It counts once the server has confirmed it. */
export async function changePassword(context: ServerContext, userId: string, password: string) {
  const { server, client } = context;
  const keys = await readStoredKeys(server);
  if (!keys) throw new Error('This device holds no private key');
  const published = await client.e2eFetchMyKeys();
  // To publish the old ones again would shut the user out of all that was encrypted since.
  const isReset = !published.privateKey && (await readPublished(server));
  if (isReset || isReplaced(keys, published)) {
    // It tells the user what to do instead.
    startEncryption(context);
    throw new Error('The keys of this device are outdated');
  }
  await upload(context, userId, keys, password).catch(async (error) => {
    // Only the answer may have been lost.
    if (isCancelled(error) || !(await isProtectedBy(context, userId, password))) throw error;
  });
  await forgetGeneratedPassword(server).catch(logError);
}
