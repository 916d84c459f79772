import { OPFSCoopSyncVFS } from '@journeyapps/wa-sqlite/src/examples/OPFSCoopSyncVFS.js';

type FilePrototype = { createSyncAccessHandle(): Promise<object> };

const PAUSE = 20;
const LONGEST_WAIT = 10_000;

/** A page that is left gives back its turn with a file a moment before the file itself. */
function waitForFilesOfLeftPages() {
  const prototype = FileSystemFileHandle.prototype as unknown as FilePrototype;
  const open = prototype.createSyncAccessHandle;
  prototype.createSyncAccessHandle = async function () {
    const started = Date.now();
    for (;;) {
      try {
        return await open.call(this);
      } catch (error) {
        const isTaken = (error as Error).name === 'NoModificationAllowedError';
        if (!isTaken || Date.now() - started > LONGEST_WAIT) throw error;
        await new Promise((resolve) => setTimeout(resolve, PAUSE));
      }
    }
  };
}

/** The browser's private files. Pages take turns with a file, for as long as one transaction each. */
export async function createFileSystem(sqlite: object) {
  waitForFilesOfLeftPages();
  const files = await OPFSCoopSyncVFS.create('opfs', sqlite);

  // It looks for a journal only when it opens a database. One that a page left behind when it was cut off
  // in the middle of writing has to be found by the pages that go on, or they'd read half a transaction.
  const isThere = files.jAccess.bind(files);
  files.jAccess = (name, ...rest) => {
    const path = new URL(name, 'file://').pathname;
    const size = files.persistentFiles.get(path)?.accessHandle?.getSize();
    if (size) files.accessiblePaths.add(path);
    return isThere(name, ...rest);
  };
  return files;
}
