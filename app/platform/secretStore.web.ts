import { holdDatabase, openDatabase } from './browserDatabase';
import { inOrder } from './inOrder';
import type { SecretStore } from './secretStore.types';

// Values are encrypted and names hashed with keys that the browser holds but hands to nobody, this page included.
const DATABASE = 'secrets';
const KEYS = 'keys';
const ENTRIES = 'entries';

type Keys = { value: CryptoKey; name: CryptoKey };
type Entry = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer };
type Vault = Keys & { database: IDBDatabase };

function answerOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function endOf(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}

async function loadKeys(database: IDBDatabase): Promise<Keys> {
  const stored = await answerOf<Keys | undefined>(database.transaction(KEYS).objectStore(KEYS).get(KEYS));
  if (stored) return stored;

  // Made before the transaction, which would not wait for it. Another page may do the same right now:
  // whichever transaction comes first decides, and the other page takes its keys.
  const made: Keys = {
    value: await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']),
    name: await crypto.subtle.generateKey({ name: 'HMAC', hash: 'SHA-256' }, false, ['sign']),
  };
  const transaction = database.transaction(KEYS, 'readwrite');
  const ended = endOf(transaction);
  const store = transaction.objectStore(KEYS);
  const first = await answerOf<Keys | undefined>(store.get(KEYS));
  if (!first) store.put(made, KEYS);
  await ended;
  return first ?? made;
}

const withVault = holdDatabase<Vault>(async () => {
  if (!globalThis.crypto?.subtle) {
    throw new Error('Secrets can only be kept on a page loaded over https or from this computer');
  }
  const database = await openDatabase(DATABASE, [KEYS, ENTRIES]);
  return { database, ...(await loadKeys(database)) };
});

const toBytes = (text: string) => new TextEncoder().encode(text);

async function entryName(vault: Vault, key: string): Promise<ArrayBuffer> {
  return crypto.subtle.sign('HMAC', vault.name, toBytes(key));
}

// The key's name is sealed in with the value, so that stored entries can't be exchanged for one another.
const cipher = (iv: Entry['iv'], key: string) => ({ name: 'AES-GCM', iv, additionalData: toBytes(key) });

const runInOrder = inOrder();
const writeInOrder = (write: (vault: Vault) => Promise<void>) => runInOrder(() => withVault(write));

export const secretStore: SecretStore = {
  get: (key) =>
    withVault(async (vault) => {
      const name = await entryName(vault, key);
      const store = vault.database.transaction(ENTRIES).objectStore(ENTRIES);
      const entry = await answerOf<Entry | undefined>(store.get(name));
      if (!entry) return null;
      const value = await crypto.subtle.decrypt(cipher(entry.iv, key), vault.value, entry.data);
      return new TextDecoder('utf-8', { ignoreBOM: true }).decode(value);
    }),

  set: (key, value) =>
    writeInOrder(async (vault) => {
      const name = await entryName(vault, key);
      const iv = crypto.getRandomValues(new Uint8Array(12));
      const data = await crypto.subtle.encrypt(cipher(iv, key), vault.value, toBytes(value));
      const transaction = vault.database.transaction(ENTRIES, 'readwrite');
      transaction.objectStore(ENTRIES).put({ iv, data } satisfies Entry, name);
      await endOf(transaction);
    }),

  remove: (key) =>
    writeInOrder(async (vault) => {
      const name = await entryName(vault, key);
      const transaction = vault.database.transaction(ENTRIES, 'readwrite');
      transaction.objectStore(ENTRIES).delete(name);
      await endOf(transaction);
    }),
};
