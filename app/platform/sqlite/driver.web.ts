import type { SqliteDriver } from './driver.types';
import { createWorkerDriver } from './workerClient';

const driver = createWorkerDriver(() => {
  const worker = new Worker(new URL('./browser/worker', window.location.href));
  return {
    post: (request) => worker.postMessage(request),
    listen(onAnswer, onError) {
      worker.onmessage = ({ data }) => onAnswer(data);
      worker.onerror = ({ message }) =>
        onError(new Error(message || 'The database engine could not be loaded'));
    },
  };
});

export const sqliteDriver: SqliteDriver = {
  async open(name, onNotice) {
    if (!window.isSecureContext) {
      throw new Error('Messages can only be kept on a page loaded over https or from this computer');
    }
    if (!navigator.storage?.getDirectory) {
      throw new Error('This browser has no file system to keep messages in');
    }
    return driver.open(name, onNotice);
  },
};
