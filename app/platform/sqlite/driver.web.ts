import { Failure, networkFailure } from '../failure';
import { isShareWindow } from '../shareWindow';
import { system } from '../system';
import type { Sight } from './browser/files';
import { keepNames } from './browser/keepNames';
import { watchFile } from './damage';
import type { SqliteDriver } from './driver.types';
import { createWorkerDriver } from './workerClient';

/** Held, for a page that is being left has no time to ask for it. */
let folder: FileSystemDirectoryHandle | undefined;
const opened = new Set<string>();
const keepOpenNames = () => keepNames(folder, opened);

const driver = createWorkerDriver(() => {
  const worker = new Worker(new URL('./browser/worker', window.location.href));
  const tellSight = async () => {
    // The worker closes its files then.
    if (document.hidden) await keepOpenNames();
    worker.postMessage({ isHidden: document.hidden } satisfies Sight);
  };
  void tellSight();
  document.addEventListener('visibilitychange', tellSight);
  return {
    post: (request) => worker.postMessage(request),
    end() {
      document.removeEventListener('visibilitychange', tellSight);
      worker.terminate();
    },
    listen(onAnswer, onError) {
      worker.onmessage = ({ data }) => onAnswer(data);
      worker.onerror = ({ message }) =>
        onError(networkFailure(message || 'The database engine could not be loaded'));
    },
  };
});

if (window.isSecureContext) {
  // The engine is fetched and compiled while the page still reads the rest of the app's script.
  driver.start();
  // A page that is left may be kept asleep for the way back, with its worker and the files that this has open. Nothing can be
  // waited for here: what is cut off in the midst of writing is undone by whoever opens the file next.
  window.addEventListener('pagehide', ({ persisted }) => {
    void keepOpenNames();
    if (persisted) driver.pause();
  });
  window.addEventListener('pageshow', ({ persisted }) => persisted && driver.goOn());
}

/** Beside the files lie their journals. */
const ENDING = '.db';

const RELOADED_KEY = 'reloaded-without-files';
/** Should the new page lose its files too within this time, another would hardly fare better. */
const HELPS_WITHIN = 3_600_000;
let isEnding = false;

/**
 * Who removes the site's data while the app is open takes the files from under it. Only a new page makes new ones. What was
 * typed is noted as this one ends, save in the share window, which therefore stays.
 */
async function beginAnew(error: unknown): Promise<never> {
  if (!isEnding) {
    const reloadedAt = Number(sessionStorage.getItem(RELOADED_KEY));
    if (isShareWindow() || Date.now() - reloadedAt < HELPS_WITHIN)
      throw new Failure('Storage_failed', String(error));
    sessionStorage.setItem(RELOADED_KEY, String(Date.now()));
    isEnding = true;
    system.restartApp();
  }
  return new Promise(() => {});
}

export const sqliteDriver: SqliteDriver = {
  async open(name, onNotice) {
    if (!window.isSecureContext) {
      throw new Failure(
        'Insecure_connection',
        'Messages can only be kept on a page loaded over https or from this computer',
      );
    }
    if (!navigator.storage?.getDirectory) {
      throw new Failure('Storage_refused', 'This browser has no file system to keep messages in');
    }
    // Some have one, and refuse it in a private window.
    folder = await navigator.storage.getDirectory().catch((error) => {
      throw new Failure('Storage_refused', String(error));
    });
    opened.add(name);
    const file = await driver.open(name, onNotice).catch((error) => {
      // Without the engine a start would end at the login. The page's own script tries another one.
      if (error instanceof Failure) window.dispatchEvent(new Event('missingpiece'));
      throw error;
    });
    return watchFile(file, beginAnew);
  },

  async list() {
    const folder = await navigator.storage.getDirectory();
    const names: string[] = [];
    for await (const name of (folder as unknown as { keys(): AsyncIterable<string> }).keys())
      if (name.endsWith(ENDING)) names.push(name);
    return names;
  },
};
