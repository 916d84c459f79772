import { OVERLAP, type Time } from '../syncTime';
import { MESSAGE_TYPE_LOAD_NEXT_CHUNK } from './markers';

// What a device knows of a room's messages, and what follows when something happens. Here it is only worked out: what must
// last stands in the rows, among them the markers, and in the room's `lastOpen`.

/** The latest state in which the room was as the server had it: changes since then are still to be asked for. None where its newest messages were never loaded. */
export const inStepUntil = (room: { lastOpen: Date | null } | null | undefined, asVisitor?: Date) =>
  room?.lastOpen ?? asVisitor;

/**
 * Whether all messages of a room are known as long as its latest is the one that its record names: of what was written before,
 * at most changes are still to be asked for.
 */
export const hasAllMessages = (room: { lastOpen: Date | null; lastMessage?: { ts?: unknown } }) =>
  !!room.lastOpen && +room.lastOpen + OVERLAP >= +new Date((room.lastMessage?.ts as Time | undefined) ?? NaN);

/** From when on to ask once the user has marked a message as unread. What was missed before then must not be skipped. */
export const inStepAfterUnread = (known: Date | null, message: Date) =>
  known && message < known ? message : known;

/** How an open room stands. */
export type Standing = {
  /** Whether it is as the server has it, is being brought there, or waits for that. */
  state: 'whole' | 'loading' | 'behind';
  /** Something has come that counts as unread. */
  hasNews: boolean;
};

export type Happening =
  /** Its messages are asked for: at first, or because some may be missing. */
  | 'asked'
  | 'reconnected'
  | 'cut off'
  | 'loaded'
  | 'refused'
  /** Live news was stored. */
  | 'heard'
  /** What was told could not be stored. */
  | 'lost';

/** What happens to an open room, and what is to be done then. Only one that lacks nothing is marked as read. */
export function follow(
  { state, hasNews }: Standing,
  happening: Happening,
): Standing & { next?: 'load' | 'load later' | 'read' } {
  switch (happening) {
    case 'asked':
      return { state: 'loading', hasNews, next: 'load' };
    case 'reconnected':
      return { state: 'loading', hasNews: true, next: 'load' };
    case 'loaded':
    case 'heard': {
      const isWhole = state === 'whole' || (happening === 'loaded' && state === 'loading');
      const isNew = hasNews || happening === 'heard';
      if (!isWhole) return { state, hasNews: isNew };
      return { state: 'whole', hasNews: false, next: isNew ? 'read' : undefined };
    }
    case 'lost':
      return { state: 'behind', hasNews: true, next: 'load later' };
    case 'cut off':
    case 'refused':
      return { state: 'behind', hasNews };
  }
}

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
