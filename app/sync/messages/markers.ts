// Rows in a room's history that stand where more of it can be loaded.

/** Below the oldest message of a page. */
export const MESSAGE_TYPE_LOAD_MORE = 'load_more';
/** Before and after what was loaded around a message from long ago. */
export const MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK = 'load_previous_chunk';
export const MESSAGE_TYPE_LOAD_NEXT_CHUNK = 'load_next_chunk';

export const MESSAGE_TYPE_ANY_LOAD = [
  MESSAGE_TYPE_LOAD_MORE,
  MESSAGE_TYPE_LOAD_PREVIOUS_CHUNK,
  MESSAGE_TYPE_LOAD_NEXT_CHUNK,
];

/** Id of the row that stands for the messages not yet loaded next to this one. */
export const generateLoadMoreId = (messageId: string) => `load-more-${messageId}`;

type Marker = { ts: Date; t: string | null };

/** A part of the history that was loaded without a gap, in milliseconds; infinite where the server has no more. */
export type Stretch = { from: number; to: number };

type Plan<M> = {
  /** Markers whose gap is closed. */
  closed: M[];
  /** Whether what lies next to the stretch is still to be loaded. */
  isOlderMissing: boolean;
  isNewerMissing: boolean;
};

const isUpperEnd = ({ t }: Marker) => t === MESSAGE_TYPE_LOAD_NEXT_CHUNK;

/**
 * What a newly loaded stretch does to the markers of its room. They alone tell where history is unbroken: single messages
 * are stored anywhere, whenever they are edited or are the last of their room. Each unbroken part has a marker at either
 * end, save where the server has no more, and at the present as long as `isCurrent`.
 */
export function planMarkers<M extends Marker>(
  markers: M[],
  { from, to }: Stretch,
  isCurrent: boolean,
): Plan<M> {
  const known = [...markers].sort((a, b) => a.ts.getTime() - b.ts.getTime());
  const closed: M[] = [];
  // Nobody knows any more how far up the topmost part reaches.
  while (!isCurrent && known.length && !isUpperEnd(known.at(-1)!)) closed.push(known.pop()!);

  const isLoadedBelow = (time: number) => {
    const below = known.findLast(({ ts }) => ts.getTime() < time);
    if (below) return !isUpperEnd(below);
    return known[0] ? isUpperEnd(known[0]) : isCurrent;
  };
  const isLoadedAbove = (time: number) => {
    const above = known.find(({ ts }) => ts.getTime() > time);
    if (above) return isUpperEnd(above);
    const highest = known.at(-1);
    return highest ? !isUpperEnd(highest) : isCurrent;
  };
  return {
    closed: [...closed, ...known.filter(({ ts }) => ts.getTime() > from && ts.getTime() < to)],
    isOlderMissing: from > -Infinity && !isLoadedBelow(from),
    isNewerMissing: to < Infinity && !isLoadedAbove(to),
  };
}
