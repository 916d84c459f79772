/** Of a database and what lies beside it. */
export const ENDINGS = ['', '-journal', '-wal'];

/**
 * To be called before files that may be open are closed, or their page ends. Once the site's data were removed, Chromium never
 * returns from closing one, and may let nobody open its name again until it is started anew. Not so where there is a file of
 * that name again.
 */
export const keepNames = (folder: FileSystemDirectoryHandle | undefined, databases: Iterable<string>) =>
  Promise.allSettled(
    [...databases].flatMap((name) =>
      ENDINGS.map((ending) => folder?.getFileHandle(name + ending, { create: true })),
    ),
  );
