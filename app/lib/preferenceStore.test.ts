import * as SecureStore from 'expo-secure-store';

import { reporting } from '@/platform/reporting';

import { PreferenceStore } from './preferenceStore';

/**
 * Jest moves `jest.mock` calls above the imports and lets their factories use outer variables only
 * if the names start with `mock`.
 */
const mockStored = new Map<string, string>();
let mockLastId = 0;

// The limits are those of the systems' own stores.
jest.mock('expo-secure-store', () => {
  const checkName = (name: string) => {
    if (!/^[\w.-]+$/.test(name)) throw new Error(`Invalid name ${name}`);
  };
  return {
    getItemAsync: jest.fn(async (name: string) => {
      checkName(name);
      return mockStored.get(name) ?? null;
    }),
    setItemAsync: jest.fn(async (name: string, value: string) => {
      checkName(name);
      // Counts bytes in UTF-8, not characters: a text of 1000 characters such as 密 takes 3000
      // bytes and is refused.
      if (Buffer.byteLength(value) > 2048) throw new Error('Value too long');
      mockStored.set(name, value);
    }),
    deleteItemAsync: jest.fn(async (name: string) => {
      mockStored.delete(name);
    }),
  };
});
jest.mock('expo-crypto', () => ({ randomUUID: () => `id-${++mockLastId}` }));

beforeEach(() => mockStored.clear());

const readAll = async (key: string) => [
  await PreferenceStore.getStringAsync(key),
  await PreferenceStore.getBoolAsync(key),
  await PreferenceStore.getMapAsync(key),
];

it('gives back each kind as written', async () => {
  await PreferenceStore.setStringAsync('token-https://chat.example:3000/a b', 'userId');
  await PreferenceStore.setBoolAsync('flag', false);
  await PreferenceStore.setMapAsync('map', { path: '/a', nested: { n: 1 } });
  expect(await PreferenceStore.getStringAsync('token-https://chat.example:3000/a b')).toBe('userId');
  expect(await PreferenceStore.getBoolAsync('flag')).toBe(false);
  expect(await PreferenceStore.getMapAsync('map')).toEqual({ path: '/a', nested: { n: 1 } });
});

it('keeps keys apart that differ only in characters the system refuses', async () => {
  // `a_b` is what replacing each refused character by an underscore would make of the first two
  // keys. `a_003ab` is what `a:b` would become with the colon written as its code in four hex
  // digits, so an escape sign must itself be escaped.
  const keys = ['a:b', 'a/b', 'a_b', 'a_003ab', 'a密b'];
  for (const key of keys) await PreferenceStore.setStringAsync(key, key);
  expect(await Promise.all(keys.map(PreferenceStore.getStringAsync))).toEqual(keys);
});

it('answers null for a key never written, set to null, or removed', async () => {
  expect(await readAll('never')).toEqual([null, null, null]);
  await PreferenceStore.setStringAsync('cleared', 'x');
  await PreferenceStore.setStringAsync('cleared', null);
  expect(await readAll('cleared')).toEqual([null, null, null]);
  await PreferenceStore.setMapAsync('removed', { a: 1 });
  await PreferenceStore.removeItem('removed');
  expect(await readAll('removed')).toEqual([null, null, null]);
});

it('keeps values longer than the system takes, and leaves nothing of them behind', async () => {
  // Each repetition takes 1 + 3 + 4 bytes, so the value has 12,000 bytes, nearly six times the
  // limit. The key sign is a surrogate pair, which must survive wherever the value is divided.
  const long = 'k密🔑'.repeat(1500);
  await PreferenceStore.setStringAsync('key', long);
  expect(await PreferenceStore.getStringAsync('key')).toBe(long);

  const longer = `${long}!`;
  // Both writes start without waiting for each other. The one called last must win, even though
  // the short one has less to do.
  await Promise.all([
    PreferenceStore.setStringAsync('key', 'short'),
    PreferenceStore.setStringAsync('key', longer),
  ]);
  expect(await PreferenceStore.getStringAsync('key')).toBe(longer);

  await PreferenceStore.removeItem('key');
  // Counts every entry in the system, so a piece left over from any of the earlier values would
  // show here.
  expect(mockStored.size).toBe(0);
});

it('reads a whole value while it is being replaced', async () => {
  // At 3000 bytes each, neither value fits into a single entry, so a careless read could mix
  // pieces of both.
  const [before, after] = ['a'.repeat(3000), 'b'.repeat(3000)];
  await PreferenceStore.setStringAsync('key', before);
  const write = PreferenceStore.setStringAsync('key', after);
  const reads = [];
  for (let turn = 0; turn < 40; turn++) {
    reads.push(PreferenceStore.getStringAsync('key'));
    // Lets pending promises advance one turn, so that the 40 reads begin at different stages of
    // the write.
    await Promise.resolve();
  }
  await write;
  for (const value of await Promise.all(reads)) expect([before, after]).toContain(value);
});

// The count of one holds only as long as no earlier test here has logged an error. `JSON.parse`
// may quote its input in the message of its error, hence the search through the whole report.
it('reads a corrupt value as absent and reports it once, without the value', async () => {
  await PreferenceStore.setStringAsync('map', 'my secret {');
  expect(await PreferenceStore.getMapAsync('map')).toBeNull();
  expect(await PreferenceStore.getMapAsync('map')).toBeNull();
  expect(reporting.latest()).toHaveLength(1);
  expect(JSON.stringify(reporting.latest())).not.toContain('my secret');
});

it('answers null when the store fails to read, and passes on when it fails to write', async () => {
  jest.mocked(SecureStore.getItemAsync).mockRejectedValueOnce(new Error('locked'));
  expect(await PreferenceStore.getStringAsync('key')).toBeNull();
  jest.mocked(SecureStore.setItemAsync).mockRejectedValueOnce(new Error('full'));
  await expect(PreferenceStore.setStringAsync('key', 'x')).rejects.toThrow('full');
  // A write that failed must not block the next one for the same key.
  await PreferenceStore.setStringAsync('key', 'y');
  expect(await PreferenceStore.getStringAsync('key')).toBe('y');
});
