// The browser's place for files: its database holds them on disk, also where a page has no other file access.

import { holdDatabase, openDatabase } from './browserDatabase';
import { handedOutType } from './harmlessType';
import { heldPictures } from './heldPictures';

const STORE = 'files';

const withDatabase = holdDatabase(async () => {
  const database = await openDatabase('halvora-files', [STORE]);
  database.onclose = () => {
    reading = readAnew();
  };
  return { database };
});

const run = <Result>(mode: IDBTransactionMode, act: (store: IDBObjectStore) => IDBRequest<Result>) =>
  withDatabase(
    ({ database }) =>
      new Promise<Result>((resolve, reject) => {
        const transaction = database.transaction(STORE, mode);
        const request = act(transaction.objectStore(STORE));
        transaction.oncomplete = () => resolve(request.result);
        transaction.onerror = transaction.onabort = () => reject(transaction.error ?? request.error);
      }),
  );

const read = (path: string) => run<File | undefined>('readonly', (store) => store.get(path));

const rangeOf = (beginning: string) => IDBKeyRange.bound(beginning, `${beginning}\uffff`);

/** Files of this page, also those that the browser refused to store. */
const files = new Map<string, File>();
const uris = new Map<string, string>();

function forget(path: string) {
  files.delete(path);
  const uri = uris.get(path);
  if (uri) URL.revokeObjectURL(uri);
  uris.delete(path);
}

let reading: Promise<void> | undefined;

/** With its storage process Safari loses the contents of all files that a page has in memory. */
async function readAnew() {
  heldPictures.loadAnew();
  for (const path of [...files.keys()]) {
    const file = await read(path).catch(() => undefined);
    if (!file || !files.has(path)) continue;
    forget(path);
    files.set(path, file);
  }
}

export const blobStore = {
  async save(path: string, file: File): Promise<void> {
    files.set(path, file);
    try {
      await run('readwrite', (store) => store.put(file, path));
      // The picked file may change on the user's disk; the stored one won't.
      files.set(path, (await read(path)) ?? file);
    } catch {
      // Without room on the disk, or in a private window, the file lasts as long as the page.
    }
  },

  async load(path: string): Promise<File | undefined> {
    await reading;
    const known = files.get(path);
    if (known) return known;
    const file = await read(path).catch(() => undefined);
    if (file) files.set(path, file);
    return file;
  },

  async remove(path: string): Promise<void> {
    forget(path);
    await run('readwrite', (store) => store.delete(path)).catch(() => {});
  },

  /** The stored paths that begin so. */
  list: (beginning: string): Promise<string[]> =>
    run('readonly', (store) => store.getAllKeys(rangeOf(beginning)) as IDBRequest<string[]>).catch(() => []),

  /** Removes all files whose path begins so. */
  async removeAll(beginning: string): Promise<void> {
    for (const path of [...files.keys()]) if (path.startsWith(beginning)) forget(path);
    await run('readwrite', (store) => store.delete(rangeOf(beginning))).catch(() => {});
  },

  /**
   * Empty for a file that was neither saved nor loaded by this page. Opened by itself, the address would be a page of the
   * app's own, with all that it keeps: so its type is none of the sender's words.
   */
  uri(path: string): string {
    const file = files.get(path);
    if (!file) return '';
    const uri = uris.get(path) ?? URL.createObjectURL(file.slice(0, file.size, handedOutType(file.type)));
    uris.set(path, uri);
    return uri;
  },
};
