import { oneFor } from '@/lib/oneFor';

import type { ServerContext } from '../context';
import { fetchRooms, type RoomsAnswer } from './fetchRooms';
import { getHeardRooms } from './heardRooms';
import { RoomNews } from './RoomNews';

type Download = {
  /** All rooms, and not just what has changed. */
  isFull: boolean;
  start: number;
  /** How often the live stream had begun by then. */
  renewals: number;
  answer: Promise<RoomsAnswer>;
};

/** From then on an answer may be lost, and another is asked for beside it. The first to come counts. */
const MAYBE_LOST = 100_000;

const latestOf = oneFor((_: ServerContext): { download?: Download } => ({}));

/** Lets go of what failed, and of what has been stored. */
export function endDownload(context: ServerContext, download: Download) {
  const latest = latestOf(context);
  if (latest.download === download) latest.download = undefined;
}

/**
 * Has the server tell its rooms. A load that was cut off leaves the whole list to the next one, which takes over what has
 * come or is still on its way: a slow line would hardly bring it twice.
 */
export function downloadRooms(
  context: ServerContext,
  since: Date | null | undefined,
  renewals: number,
): Download {
  const latest = latestOf(context);
  const previous = since || !latest.download?.isFull ? undefined : latest.download;
  if (previous && Date.now() - previous.start < MAYBE_LOST) return previous;

  const asked = fetchRooms(context, since);
  const answer = previous ? Promise.race([previous.answer.catch(() => asked), asked]) : asked;
  if (!previous) getHeardRooms(context).sinceLoad = new RoomNews();
  const download = { isFull: !since, start: Date.now(), renewals: previous?.renewals ?? renewals, answer };
  latest.download = download;
  answer.catch(() => endDownload(context, download));
  return download;
}
