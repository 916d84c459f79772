import { randomUUID } from 'expo-crypto';
import { File } from 'expo-file-system';
import * as SecureStore from 'expo-secure-store';

import { inOrder } from './inOrder';
import type { SecretStore } from './secretStore.types';
import { sharedFolder, sharedGroup } from './sharedFolder';

// Some systems refuse values above 2048 bytes, and a character takes up to four.
const PARTS = /[^]{1,500}/gu;

// An entry holds its value behind this mark …
const WHOLE = '=';
// … or, for a long one, the name and number of the parts that hold it.
const IN_PARTS = '#';

let installation: string | undefined;

/**
 * iOS keeps secrets when the app is removed. Installed anew it would let anybody in, past the forgotten passcode: so each
 * installation has secrets of its own, under a name that goes with the app's files.
 */
function nameInstallation(): string | undefined {
  if (!sharedFolder || installation) return installation;
  const file = new File(sharedFolder, 'installation');
  if (!file.exists) file.write(randomUUID());
  installation = file.textSync();
  return installation;
}

const options = () => ({
  // The share window has to read it while the phone is locked again.
  keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK,
  accessGroup: sharedGroup,
  keychainService: nameInstallation(),
});

/** The system's store takes letters, digits, ".", "-" and "_" in names; "_" marks what was replaced. */
const storedName = (key: string) =>
  key.replace(/[^A-Za-z0-9.-]/g, (char) => `_${char.charCodeAt(0).toString(16).padStart(4, '0')}`);

function partNames(entry: string | null): string[] {
  if (!entry?.startsWith(IN_PARTS)) return [];
  const [name, count] = entry.slice(IN_PARTS.length).split('/');
  return Array.from({ length: Number(count) }, (_, index) => `${name}.${index}`);
}

const write = async (name: string, value: string) => SecureStore.setItemAsync(name, value, options());
const read = async (name: string) => SecureStore.getItemAsync(name, options());

async function removeParts(entry: string | null) {
  for (const name of partNames(entry)) await SecureStore.deleteItemAsync(name, options());
}

async function get(key: string, isRetry = false): Promise<string | null> {
  const entry = await read(storedName(key));
  if (entry === null) return null;
  if (entry.startsWith(WHOLE)) return entry.slice(WHOLE.length);

  const parts = await Promise.all(partNames(entry).map(read));
  if (!parts.includes(null)) return parts.join('');
  // The value was replaced between the two reads: the entry names other parts by now.
  if (!isRetry) return get(key, true);
  throw new Error('A stored secret is incomplete');
}

const runWrite = inOrder();

export const secretStore: SecretStore = {
  get: (key) => get(key),

  set: (key, value) =>
    runWrite(async () => {
      const name = storedName(key);
      const former = await read(name);
      const parts = value.match(PARTS) ?? [];
      if (parts.length <= 1) {
        await write(name, WHOLE + value);
      } else {
        // New parts first, then the entry that names them: whoever reads meanwhile finds one whole value.
        const entry = `${IN_PARTS}${randomUUID()}/${parts.length}`;
        const names = partNames(entry);
        for (const [index, part] of parts.entries()) await write(names[index]!, part);
        await write(name, entry);
      }
      // The new value stands, whatever becomes of the parts nobody names any more.
      await removeParts(former).catch(() => {});
    }),

  remove: (key) =>
    runWrite(async () => {
      const name = storedName(key);
      const former = await read(name);
      await SecureStore.deleteItemAsync(name, options());
      await removeParts(former);
    }),
};
