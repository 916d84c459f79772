import type { ServerContext } from '../context';
import { updateUpload } from './uploadRows';

/** Fast enough for a bar that moves, and far apart enough for a room that stays quick. */
const PAUSE_MS = 250;

/** Notes how far an upload is, in whole per cent. What comes during a write or a pause is passed over for the latest. */
export function makeProgressWriter(context: ServerContext, path: string) {
  let latest = 0;
  let stored = 0;
  let nextAt = 0;
  let isBusy = false;
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function write() {
    if (isBusy || isStopped || latest === stored) return;
    clearTimeout(timer);
    const pause = nextAt - Date.now();
    if (pause > 0) {
      // In a window that the user has left the timer rests, and a later report writes.
      timer = setTimeout(write, pause);
      return;
    }
    isBusy = true;
    const progress = latest;
    await updateUpload(
      context,
      path,
      (row) => void (row.progress = progress),
      () => !isStopped,
    );
    stored = progress;
    nextAt = Date.now() + PAUSE_MS;
    isBusy = false;
    void write();
  }

  return {
    report(percent: number) {
      latest = percent;
      void write();
    },
    stop() {
      isStopped = true;
      clearTimeout(timer);
    },
  };
}
