import { OPFSCoopSyncVFS } from '@journeyapps/wa-sqlite/src/examples/OPFSCoopSyncVFS.js';

import type { Repair } from '../engine';
import { ENDINGS, keepNames } from './keepNames';

/** What a file can do in a worker only. */
type WorkerFile = { createSyncAccessHandle(): Promise<OpenFile> };
type OpenFile = {
  getSize(): number;
  write(buffer: ArrayBufferView, options?: { at: number }): number;
  truncate(size: number): void;
  close(): void;
};

/** How browsers say that somebody has the file; the second is Safari's. */
const TAKEN = ['NoModificationAllowedError', 'InvalidStateError'];

/** How browsers say that they closed an open file themselves, and that one is out of reach: Safari's storage process has ended. */
const LOST = ['InvalidStateError', 'UnknownError'];

const PAUSE = 20;
const LONGEST_WAIT = 10_000;

/**
 * The engine asks for sizes before each reading, and an answer takes longer than the reading itself. As long as a file is
 * open here nobody else can change it.
 */
function rememberSize(file: OpenFile): OpenFile {
  const getSize = file.getSize.bind(file);
  const write = file.write.bind(file);
  const truncate = file.truncate.bind(file);
  let size: number | undefined;
  return Object.assign(file, {
    getSize: () => (size ??= getSize()),
    write(...args: Parameters<typeof write>) {
      size = undefined;
      return write(...args);
    },
    truncate(to: number) {
      size = undefined;
      truncate(to);
    },
  });
}

/** Waits for other pages, but not for one that has fallen asleep: none is at this for so long. */
async function inTurn<T>(name: string, longest: number, work: () => Promise<T>): Promise<T> {
  let hasBegun = false;
  const begin = () => {
    hasBegun = true;
    return work();
  };
  try {
    return await navigator.locks.request(name, { signal: AbortSignal.timeout(longest) }, begin);
  } catch (error) {
    if (hasBegun) throw error;
    return work();
  }
}

/** A page that is left gives back its turn with a file a moment before the file itself. */
function openFilesOnceFree() {
  const prototype = FileSystemFileHandle.prototype as unknown as WorkerFile;
  const open = prototype.createSyncAccessHandle;
  prototype.createSyncAccessHandle = async function () {
    const started = Date.now();
    for (;;) {
      try {
        return rememberSize(await open.call(this));
      } catch (error) {
        const isTaken = TAKEN.includes((error as Error).name);
        if (!isTaken || Date.now() - started > LONGEST_WAIT) throw error;
        await new Promise((resolve) => setTimeout(resolve, PAUSE));
      }
    }
  };
}

/** Whether the page is out of its user's sight. */
export type Sight = { isHidden: boolean };

let isHidden = false;
let giveBack = () => {};

/**
 * A page out of sight may be put to sleep at any moment, and wouldn't hear then that another one asks for a file. So it keeps
 * none for longer than a transaction.
 */
export function noteSight(sight: Sight) {
  ({ isHidden } = sight);
  if (isHidden) giveBack();
}

/** The browser's private files. Pages take turns with a file, for as long as one transaction each. */
export async function createFileSystem(sqlite: object) {
  openFilesOnceFree();
  // Each removes what left pages had for a while, and fails where another one that starts with it was faster.
  const files = await inTurn('opening-files', LONGEST_WAIT / 2, () => OPFSCoopSyncVFS.create('opfs', sqlite));

  // A page closes a file as soon as another one asks for it.
  const folder = await navigator.storage.getDirectory();
  const add = files.persistentFiles.set.bind(files.persistentFiles);
  files.persistentFiles.set = (path, file) => {
    const { handleRequestChannel: channel } = file;
    const ask = channel?.postMessage.bind(channel);
    if (ask) channel.postMessage = (word) => void keepNames(folder, [path.slice(1)]).then(() => ask(word));
    return add(path, file);
  };

  // It looks for a journal only when it opens a database. One that a page left behind when it was cut off
  // in the middle of writing has to be found by the pages that go on, or they'd read half a transaction.
  const isThere = files.jAccess.bind(files);
  files.jAccess = (name, ...rest) => {
    const path = new URL(name, 'file://').pathname;
    const size = files.persistentFiles.get(path)?.accessHandle?.getSize();
    if (size) files.accessiblePaths.add(path);
    return isThere(name, ...rest);
  };

  // As if another page had asked for them: a file that is being used goes as soon as it isn't any more.
  giveBack = () => {
    for (const { handleRequestChannel } of files.persistentFiles.values())
      handleRequestChannel.onmessage?.(new MessageEvent('message'));
  };
  const unlock = files.jUnlock.bind(files);
  files.jUnlock = (...lock) => {
    const result = unlock(...lock);
    if (isHidden) giveBack();
    return result;
  };

  // The engine itself only says "disk I/O error" of what happens to an open file.
  const hasLostFiles = (error: unknown) =>
    [error, files.lastError].some((cause) => cause instanceof Error && LOST.includes(cause.name));
  return Object.assign(files, { hasLostFiles });
}

/** Empties a file that nobody has open here. Other pages give it back when they are told to. */
async function emptyFile(name: string) {
  const folder = await navigator.storage.getDirectory();
  const turn = `ahp:/${name}`;
  const channel = new BroadcastChannel(turn);
  const telling = setInterval(() => channel.postMessage(null), 10 * PAUSE);
  try {
    await navigator.locks.request(turn, { signal: AbortSignal.timeout(LONGEST_WAIT) }, async () => {
      for (const ending of ENDINGS) {
        const file: unknown = await folder.getFileHandle(name + ending, { create: true });
        const handle = await (file as WorkerFile).createSyncAccessHandle();
        handle.truncate(0);
        handle.close();
      }
    });
  } finally {
    clearInterval(telling);
    channel.close();
  }
}

export const repairFile: Repair = async (name, findDamage) => {
  await inTurn(`repair:${name}`, 2 * LONGEST_WAIT, async () => {
    if (await findDamage()) await emptyFile(name);
  });
};
