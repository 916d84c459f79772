/*
 * Runs SQLite in a worker thread with its files in memory, and joins the thread's port to `serve`,
 * which answers one request after another.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { parentPort } from 'node:worker_threads';

import loadSqlite from '@journeyapps/wa-sqlite/dist/wa-sqlite.mjs';
import { MemoryVFS } from '@journeyapps/wa-sqlite/src/examples/MemoryVFS.js';

import { createEngine } from '../engine';
import { serve } from '../workerHost';

const engineFile = createRequire(import.meta.url).resolve('@journeyapps/wa-sqlite/dist/wa-sqlite.wasm');

async function loadEngine() {
  const sqlite = await loadSqlite({ wasmBinary: readFileSync(engineFile) });
  const files = new MemoryVFS('memory', sqlite);
  await files.isReady();
  // Repair does nothing here, so a damaged file is merely opened a second time, and that error is
  // answered.
  return createEngine(sqlite, files, async () => {});
}

const answer = serve(loadEngine, (message) => parentPort!.postMessage(message));
parentPort!.on('message', answer);
