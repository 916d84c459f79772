import { spawn } from 'typed-redux-saga';

import { initWatcher } from './initWatcher';

const watchers = [initWatcher];

/** Starts every watcher of the app; each lives as long as the app, whatever happens to another. */
export function* rootWatcher() {
  for (const watcher of watchers) yield* spawn(watcher);
}
