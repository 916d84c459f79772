import type { ServerContext } from '../context';
import { updateUpload } from './uploadRows';

/** Fast enough for a bar that moves, and far apart enough for a room that stays quick. */
const PAUSE_MS = 250;

/** Notes how far an upload is, in whole per cent. What comes during a write or a pause is passed over for the latest. */
export function makeProgressWriter(context: ServerContext, path: string) {
  let latest = 0;
  let stored = 0;
  let isBusy = false;
  let isStopped = false;

  async function write() {
    isBusy = true;
    while (latest !== stored && !isStopped) {
      const progress = latest;
      await updateUpload(
        context,
        path,
        (row) => void (row.progress = progress),
        () => !isStopped,
      );
      stored = progress;
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
    isBusy = false;
  }

  return {
    report(percent: number) {
      latest = percent;
      if (!isBusy && !isStopped) void write();
    },
    stop() {
      isStopped = true;
    },
  };
}
