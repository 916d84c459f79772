/** @jest-environment node */
import { DatabaseManager, prepareCreate, saveBatch } from '@/database';
import { secretStore } from '@/platform/secretStore';

import { readStoredUser } from './storedSession';

/**
 * The name has to begin with 'mock': Jest moves jest.mock above the imports and lets its factory
 * use outer variables only if they are named so.
 */
const mockSecrets = new Map<string, string>();
jest.mock('@/platform/secretStore', () => ({
  secretStore: {
    get: jest.fn(async (key: string) => mockSecrets.get(key) ?? null),
    set: async (key: string, value: string) => void mockSecrets.set(key, value),
    remove: async (key: string) => void mockSecrets.delete(key),
  },
}));

const HOME = 'https://home.example';
const OTHER = 'https://other.example';

/** As a release before left the device. Each id that a server ever named has a record. */
async function plant(logins: Record<string, string>, ids: string[], tokenInRecord: string | null = null) {
  const { servers } = DatabaseManager;
  // The mark that the logins have moved lies in this database's local storage. If it outlived the
  // reset, move would return at once in the next test.
  await servers.write(() => servers.unsafeResetDatabase());
  mockSecrets.clear();
  for (const [name, value] of Object.entries(logins)) mockSecrets.set(`ZN_TOKEN_KEY-${name}`, value);
  await saveBatch(servers, () => [
    ...[HOME, OTHER].map((id) => prepareCreate(servers.get('servers'), id, () => {})),
    ...ids.map((id) =>
      prepareCreate(servers.get('users'), id, (row) => {
        row.username = `name-${id}`;
        row._setRaw('token', tokenInRecord);
      }),
    ),
  ]);
}

const readLogin = async (server: string) => {
  const user = await readStoredUser(server);
  return user && [user.id, user.token, user.username];
};

const ANN = ['ann', 'token-ann', 'name-ann'];
const BOB = ['bob', 'token-bob', 'name-bob'];

// A login is kept only if its id is named by one server and no address is mixed in. Two servers
// naming ann lose both; a user record with HOME as its id rules out eve but leaves bob.
test.each([
  [
    'each keeps its own',
    { [HOME]: 'ann', ann: 'token-ann', [OTHER]: 'bob', bob: 'token-bob' },
    ['ann', 'bob'],
    [ANN, BOB],
  ],
  ['one id on two servers', { [HOME]: 'ann', [OTHER]: 'ann', ann: 'token-ann' }, ['ann'], []],
  [
    "another server's address as an id",
    { [HOME]: 'ann', ann: 'token-ann', [OTHER]: HOME },
    ['ann', HOME],
    [],
  ],
  [
    'the same, under another id by now',
    { [HOME]: 'eve', eve: 'token-eve', [OTHER]: 'bob', bob: 'token-bob' },
    ['eve', 'bob', HOME],
    [undefined, BOB],
  ],
])('logins of an earlier release: %s', async (_, logins, ids, [home, other]: (string[] | undefined)[]) => {
  await plant(logins, ids);
  // The app and its share window may start together.
  expect(await Promise.all([readLogin(HOME), readLogin(OTHER)])).toEqual([home, other]);
  expect([...mockSecrets.keys()].filter((key) => key.startsWith('ZN_TOKEN_KEY'))).toEqual([]);
});

test('a token that the first releases kept in the database leaves it', async () => {
  // No secret is planted under ann's id, so move falls back to the token in her record. The row is
  // then created anew under the server's address, with null for the token.
  await plant({ [HOME]: 'ann' }, ['ann'], 'token-ann');
  expect(await readLogin(HOME)).toEqual(ANN);
  const rows = await DatabaseManager.servers.get('users').query().fetch();
  expect(rows.map((row) => [row.id, row._getRaw('token')])).toEqual([[HOME, null]]);
});

test('a secret that the system refuses for a while is asked for again, and nothing moves until then', async () => {
  await plant({ [HOME]: 'ann', [OTHER]: 'ann', ann: 'token-ann' }, ['ann']);
  // Taken for missing, the refused entry would make ann look unique to the other server. move
  // throws before it changes anything, so all three secrets stay; the next read finds ann twice
  // and removes them without storing a login.
  jest.mocked(secretStore.get).mockRejectedValueOnce(new Error('locked'));
  expect(await readLogin(OTHER)).toBeUndefined();
  expect(mockSecrets.size).toBe(3);
  expect(await readLogin(HOME)).toBeUndefined();
  expect(mockSecrets.size).toBe(0);
});
