import path from 'node:path';
import { Worker } from 'node:worker_threads';

import type { SqliteDriver } from '../driver.types';
import { createWorkerDriver } from '../workerClient';

/** For unit tests: the browser's engine, with files that last as long as the test. */
const driver = createWorkerDriver(() => {
  const worker = new Worker(path.join(__dirname, 'worker.mjs'));
  return {
    post: (request) => worker.postMessage(request),
    end: () => void worker.terminate(),
    listen(onAnswer, onError) {
      worker.on('message', onAnswer);
      worker.on('error', onError);
      // Listening would keep the process from ending with the last test.
      worker.unref();
    },
  };
});

const names = new Set<string>();

export const sqliteDriver: SqliteDriver = {
  open(name, onNotice) {
    names.add(name);
    return driver.open(name, onNotice);
  },
  list: async () => [...names],
};
