/*
 * Bundles the web secret store for the browser and tries it in real pages of one browser context.
 * Two pages write at the same moment, each reads what the other wrote, and a third page opened
 * later finds it too. At the end a page dumps its whole storage, which is searched for the plain
 * words.
 */
import { buildSync } from 'esbuild';

import type { SecretStore } from '../app/platform/secretStore.types';
import { expect, test } from './fixtures';

declare const vault: { secretStore: SecretStore };

const [script] = buildSync({
  entryPoints: ['app/platform/secretStore.web.ts'],
  bundle: true,
  write: false,
  format: 'iife',
  globalName: 'vault',
}).outputFiles;

/** Everything that the page's databases and plain stores hold, as one text. */
async function dumpStorage(): Promise<string> {
  const answer = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
  const kept: unknown[] = [{ ...localStorage }, { ...sessionStorage }];
  for (const { name } of await indexedDB.databases()) {
    const database = await answer(indexedDB.open(name!));
    for (const store of database.objectStoreNames) {
      const objects = database.transaction(store).objectStore(store);
      // The second request is made as soon as the first is answered, while the transaction is
      // still active. Awaiting anything else in between would let the transaction close.
      kept.push(await answer(objects.getAllKeys()), await answer(objects.getAll()));
    }
    database.close();
  }
  // JSON would write a byte array as numbers and an ArrayBuffer as {}, which would hide any text
  // in them from the search.
  const bytes = (value: unknown) =>
    ArrayBuffer.isView(value) || value instanceof ArrayBuffer
      ? new TextDecoder().decode(value as ArrayBuffer)
      : value;
  return JSON.stringify(kept, (_key, value) => bytes(value));
}

test('secrets survive a reload, reach other pages and are readable to nobody else', async ({
  context,
  server,
}) => {
  const open = async () => {
    const page = await context.newPage();
    await page.goto(`${server.url}/health`);
    await page.addScriptTag({ content: script!.text });
    return page;
  };
  // Both make keys at the same moment: they must agree on one.
  const [first, second] = await Promise.all([open(), open()]);
  await Promise.all([
    first.evaluate(() => vault.secretStore.set('token-https://chat.example.com', 'very secret')),
    second.evaluate(() => vault.secretStore.set('other', '另一个秘密')),
  ]);
  const read = (key: string) => vault.secretStore.get(key);
  expect(await second.evaluate(read, 'token-https://chat.example.com')).toBe('very secret');
  expect(await first.evaluate(read, 'other')).toBe('另一个秘密');
  expect(await (await open()).evaluate(read, 'other')).toBe('另一个秘密');

  const storage = await first.evaluate(dumpStorage);
  // An empty dump, [{},{}], has 7 characters and would pass the next check without proving
  // anything.
  expect(storage.length).toBeGreaterThan(100);
  expect(storage).not.toMatch(/secret|秘密|chat\.example/);
});
