import { createEngine } from '../engine';
import { type Request, serve } from '../workerHost';
import { createFileSystem, noteSight, repairFile, type Sight } from './files';

// The engine's loader asks the bundler where it stands, and in a worker nobody answers that.
(globalThis as { __ExpoImportMetaRegistry?: object }).__ExpoImportMetaRegistry ??= {
  url: self.location.href,
};
const { default: loadSqlite } = require('@journeyapps/wa-sqlite/dist/wa-sqlite.mjs');
const engineFile = require('@journeyapps/wa-sqlite/dist/wa-sqlite.wasm');

async function loadEngine() {
  const address = new URL(engineFile.uri ?? engineFile, self.location.origin).href;
  const load = () => loadSqlite({ locateFile: () => address });
  // What came may be a part of it, as while an update is being copied, and the browser would keep that.
  const loadAnew = async () => {
    await (await fetch(address, { cache: 'reload' })).arrayBuffer();
    return load();
  };
  const sqlite = await load()
    .catch(loadAnew)
    .catch((error: unknown) => {
      // Without its engine, the page takes this worker for one that could not be loaded, and starts another when asked again.
      reportError(error);
      self.close();
      return new Promise(() => {});
    });
  return createEngine(sqlite, await createFileSystem(sqlite), repairFile);
}

const answer = serve(loadEngine, (message) => self.postMessage(message));
self.onmessage = ({ data }: MessageEvent<Request | Sight>) => {
  if ('isHidden' in data) noteSight(data);
  else void answer(data);
};
