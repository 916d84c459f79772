import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { E2E_PRIVATE_KEY, E2E_PUBLIC_KEY, E2E_RANDOM_PASSWORD_KEY } from '@/lib/storageKeys';
import { runInOnePage } from '@/platform/onePage';
import { store } from '@/store';
import { encryptionInit, encryptionSet, encryptionSetBanner } from '@/store/actions/encryption';

import { isCurrent, type ServerContext } from '../context';
import { generatePrivateKey, importPrivateKey, publicHalf } from './cipher';
import { forgetDraftKeys } from './draftKeys';
import { getEncryption } from './Encryption';
import { decodePrivateKey, encodePrivateKey, randomPassword } from './password';

/** Both keys as JSON texts, the way they are published. */
type KeyTexts = { publicKey: string; privateKey: string };

const publicTextOf = (privateKey: string) => JSON.stringify(publicHalf(JSON.parse(privateKey)));

const passwordKey = (server: string) => `${server}-${E2E_RANDOM_PASSWORD_KEY}`;

/** The password that was made for the user, until the user has saved it. */
export const readGeneratedPassword = (server: string) => PreferenceStore.getStringAsync(passwordKey(server));

/** The user has the password, or another one. */
export async function forgetGeneratedPassword(server: string) {
  await PreferenceStore.removeItem(passwordKey(server));
  store.dispatch(encryptionSetBanner());
}

async function createRandomPassword(server: string): Promise<string> {
  const password = randomPassword();
  await PreferenceStore.setStringAsync(passwordKey(server), password);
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

async function persistKeys(context: ServerContext, { publicKey, privateKey }: KeyTexts) {
  // Whoever has logged out meanwhile leaves nothing behind.
  if (!isCurrent(context)) throw new Cancelled();
  await forgetDraftKeys(context.server);
  await PreferenceStore.setStringAsync(`${context.server}-${E2E_PUBLIC_KEY}`, publicKey);
  await PreferenceStore.setStringAsync(`${context.server}-${E2E_PRIVATE_KEY}`, privateKey);
}

/** Encrypts and decrypts with these keys from now on. */
async function start(context: ServerContext, userId: string, { publicKey, privateKey }: KeyTexts) {
  const [imported, password] = await Promise.all([
    importPrivateKey(JSON.parse(privateKey)),
    readGeneratedPassword(context.server),
  ]);
  if (!isCurrent(context)) throw new Cancelled();
  getEncryption(context).initialize({ userId, privateKey: imported, publicKey: JSON.parse(publicKey) });
  store.dispatch(encryptionSet(true, password ? 'SAVE_PASSWORD' : null));
}

/** Hands the keys to the server, the private one under the generated password. */
async function publish(context: ServerContext, userId: string, keys: KeyTexts) {
  const { server, client } = context;
  const password = (await readGeneratedPassword(server)) ?? (await createRandomPassword(server));
  const encoded = await encodePrivateKey(keys.privateKey, password, userId);
  await client.e2eSetUserPublicAndPrivateKeys(keys.publicKey, encoded);
  // The members of encrypted rooms hand over the keys of those; each room asks again by itself.
  client.e2eRequestSubscriptionKeys().catch(logError);
  if (isCurrent(context)) store.dispatch(encryptionSetBanner('SAVE_PASSWORD'));
}

async function createKeys(context: ServerContext, userId: string): Promise<KeyTexts> {
  const privateKey = JSON.stringify(await generatePrivateKey());
  const keys = { privateKey, publicKey: publicTextOf(privateKey) };
  // Kept first: should they not reach the server now, they do so at the next login.
  await persistKeys(context, keys);
  await publish(context, userId, keys);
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

/** Compares what this device holds with what the server does. Only where neither has keys new ones are made. */
async function settleWithServer(context: ServerContext, userId: string) {
  const { server, client } = context;
  const published = await client.e2eFetchMyKeys();
  const stored = await readStoredKeys(server);
  if (published.privateKey && (!stored || isReplaced(stored, published))) {
    getEncryption(context).stop();
    if (isCurrent(context)) store.dispatch(encryptionSet(false, 'REQUEST_PASSWORD'));
    return;
  }
  if (published.privateKey) await dropOutdatedPassword(server, userId, published.privateKey);
  else if (stored) await publish(context, userId, stored);
  const keys = stored ?? (await createKeys(context, userId));
  if (!getEncryption(context).hasKeys) await start(context, userId, keys);
}

async function setUp(context: ServerContext, userId: string) {
  const encryption = getEncryption(context);
  if (!encryption.isSettled) {
    const stored = await readStoredKeys(context.server);
    // To read, nobody has to wait for the server.
    if (stored) await start(context, userId, stored);
  }
  await runInOnePage(`${context.server}-encryption`, () => settleWithServer(context, userId));
  encryption.isSettled = true;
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

/** Opens the keys that the server holds. Answers whether it was the right password. */
export async function unlockKeys(context: ServerContext, userId: string, password: string): Promise<boolean> {
  const { publicKey, privateKey: encoded } = await context.client.e2eFetchMyKeys();
  const privateKey = encoded && (await tryPassword(encoded, password, userId));
  if (!privateKey) return false;
  const keys = { privateKey, publicKey: publicKey ?? publicTextOf(privateKey) };
  await persistKeys(context, keys);
  await forgetGeneratedPassword(context.server);
  await start(context, userId, keys);
  return true;
}

/** Protects the private key by another password. It counts once the server has confirmed it. */
export async function changePassword({ server, client }: ServerContext, userId: string, password: string) {
  const keys = await readStoredKeys(server);
  if (!keys) throw new Error('This device holds no private key');
  // To publish the old ones again would shut the user out of all that was encrypted since.
  if (isReplaced(keys, await client.e2eFetchMyKeys()))
    throw new Error('The keys of this device are outdated');
  await client.e2eSetUserPublicAndPrivateKeys(
    keys.publicKey,
    await encodePrivateKey(keys.privateKey, password, userId),
  );
  await forgetGeneratedPassword(server).catch(logError);
}
