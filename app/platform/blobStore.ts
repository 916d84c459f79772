// The browser's place for files: its database holds them on disk, also where a page has no other file access.

import { handedOutType } from './harmlessType';
import { holdDatabase } from './holdDatabase';

const STORE = 'files';

const withDatabase = holdDatabase(
  () =>
    new Promise<{ database: IDBDatabase }>((resolve, reject) => {
      const request = indexedDB.open('halvora-files', 1);
      request.onupgradeneeded = () => request.result.createObjectStore(STORE);
      request.onsuccess = () => resolve({ database: request.result });
      request.onerror = () => reject(request.error);
    }),
);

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

export const blobStore = {
  async save(path: string, file: File): Promise<void> {
    files.set(path, file);
    try {
      await run('readwrite', (store) => store.put(file, path));
      // The picked file may change on the user's disk; the stored one won't.
      files.set(path, (await run<File>('readonly', (store) => store.get(path))) ?? file);
    } catch {
      // Without room on the disk, or in a private window, the file lasts as long as the page.
    }
  },

  async load(path: string): Promise<File | undefined> {
    const known = files.get(path);
    if (known) return known;
    const file = await run<File | undefined>('readonly', (store) => store.get(path)).catch(() => undefined);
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
