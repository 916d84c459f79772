import { OPFSCoopSyncVFS } from '@journeyapps/wa-sqlite/src/examples/OPFSCoopSyncVFS.js';

/** The browser's private files. Pages take turns with a file, for as long as one transaction each. */
export async function createFileSystem(sqlite: object) {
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
