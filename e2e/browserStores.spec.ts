import { buildSync } from 'esbuild';

import type { blobStore } from '../app/platform/blobStore';
import type { SecretStore } from '../app/platform/secretStore.types';
import { expect, test } from './fixtures';

declare const vault: { secretStore: SecretStore; blobStore: typeof blobStore };

const [script] = buildSync({
  stdin: {
    contents: `export * from './secretStore.web'; export * from './blobStore';`,
    resolveDir: 'app/platform',
  },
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
      kept.push(await answer(objects.getAllKeys()), await answer(objects.getAll()));
    }
    database.close();
  }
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
  expect(storage.length).toBeGreaterThan(100);
  expect(storage).not.toMatch(/secret|秘密|chat\.example/);
});

test('secrets and files are kept and found on also after the browser has closed their databases', async ({
  page,
  server,
}) => {
  await page.goto(`${server.url}/health`);
  await page.addScriptTag({ content: script!.text });
  const found = await page.evaluate(async () => {
    const opened: IDBDatabase[] = [];
    const { transaction } = IDBDatabase.prototype;
    IDBDatabase.prototype.transaction = function (...args) {
      opened.push(this);
      return transaction.apply(this, args);
    };
    const closeAll = () => opened.splice(0).forEach((database) => database.close());
    const { secretStore, blobStore } = vault;
    const list = () => blobStore.list('notes/');
    const keep = async (name: string) => {
      await secretStore.set(name, name);
      await blobStore.save(`notes/${name}`, new File([name], name));
    };
    await keep('first');
    closeAll();
    const afterReading = [await secretStore.get('first'), await list()];
    closeAll();
    // As in Safari, which gives them to new documents only.
    IDBFactory.prototype.open = () => {
      throw new DOMException('Connection lost', 'UnknownError');
    };
    await keep('second');
    return [...afterReading, await secretStore.get('second'), await list()];
  });
  expect(found).toEqual(['first', ['notes/first'], 'second', ['notes/first', 'notes/second']]);
});
