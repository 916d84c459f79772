import { Failure, networkFailure } from '../failure';
import type { SqliteDriver } from './driver.types';
import { createWorkerDriver } from './workerClient';

const driver = createWorkerDriver(() => {
  const worker = new Worker(new URL('./browser/worker', window.location.href));
  return {
    post: (request) => worker.postMessage(request),
    listen(onAnswer, onError) {
      worker.onmessage = ({ data }) => onAnswer(data);
      worker.onerror = ({ message }) =>
        onError(networkFailure(message || 'The database engine could not be loaded'));
    },
  };
});

// The engine is fetched and compiled while the page still reads the rest of the app's script.
if (window.isSecureContext) driver.start();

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
    await navigator.storage.getDirectory().catch((error) => {
      throw new Failure('Storage_refused', String(error));
    });
    return driver.open(name, onNotice).catch((error) => {
      // Without the engine a start would end at the login. The page's own script tries another one.
      if (error instanceof Failure) window.dispatchEvent(new Event('missingpiece'));
      throw error;
    });
  },
};
