// A part of the browser's SQLite that comes without types: what is used of it.
declare module '@journeyapps/wa-sqlite/src/examples/OPFSCoopSyncVFS.js' {
  import { Base } from '@journeyapps/wa-sqlite/src/VFS.js';

  type AccessHandle = { getSize(): number };

  export class OPFSCoopSyncVFS extends Base {
    static create(name: string, sqlite: object): Promise<OPFSCoopSyncVFS>;
    persistentFiles: Map<
      string,
      { accessHandle: AccessHandle | null; handleRequestChannel: BroadcastChannel }
    >;
    accessiblePaths: Set<string>;
    lastError: Error | null;
    jAccess(name: string, flags: number, result: DataView): number;
    jUnlock(file: number, lock: number): number;
  }
}
