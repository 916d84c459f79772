import { DatabaseManager, saveBatch } from '@/database';
import { FORMER_LOGIN_KEY, LOGIN_KEY } from '@/lib/storageKeys';
import { runInOnePage } from '@/platform/onePage';
import { secretStore } from '@/platform/secretStore';

const MOVED = 'logins-moved';

const formerKey = (serverOrUserId: string) => `${FORMER_LOGIN_KEY}-${serverOrUserId}`;

const isMoved = () => DatabaseManager.servers.localStorage.get(MOVED);

async function move() {
  // Another page may have been faster.
  if (await isMoved()) return;
  const { servers } = DatabaseManager;
  const table = servers.get('users');
  const [addresses, users] = await Promise.all([
    servers.get('servers').query().fetchIds(),
    table.query().fetch(),
  ]);
  // What can't be read now must not pass for missing: another server's login could look unique then. The next read tries again.
  const named = new Map<string, string>();
  for (const server of addresses) {
    const id = await secretStore.get(formerKey(server));
    if (id) named.set(server, id);
  }
  const ids = [...named.values(), ...users.map(({ id }) => id)];

  // Where two servers know the same id, or one took another's address for it, nobody can tell any more whose the token is.
  const unique = [...named].filter(
    ([server, id]) =>
      !addresses.includes(id) &&
      !ids.includes(server) &&
      [...named.values()].filter((other) => other === id).length === 1,
  );
  for (const [server, id] of unique) {
    const user = users.find((row) => row.id === id);
    // The first releases kept it in the database.
    const token = (await secretStore.get(formerKey(id))) ?? user?._getRaw('token');
    const key = `${LOGIN_KEY}-${server}`;
    if (token && !(await secretStore.get(key))) await secretStore.set(key, JSON.stringify({ id, token }));
  }

  // The tokens first: should the app end in between, an id that is left over opens nothing.
  for (const id of new Set(ids)) if (!addresses.includes(id)) await secretStore.remove(formerKey(id));
  for (const server of addresses) await secretStore.remove(formerKey(server));

  const former = users.filter(({ id }) => !addresses.includes(id));
  await saveBatch(servers, () => [
    ...unique.map(([server, id]) => {
      const user = former.find((row) => row.id === id);
      return user && table.prepareCreateFromDirtyRaw({ ...user._raw, id: server, token: null });
    }),
    ...former.map((row) => row.prepareDestroyPermanently()),
  ]);
  await servers.localStorage.set(MOVED, true);
}

/** Brings the logins that earlier releases stored to where they are looked for now. To be awaited before any is read. */
export async function moveFormerLogins(): Promise<void> {
  if (!(await isMoved())) await runInOnePage('logins', move);
}
