// Whether the list goes with its newest message or leaves its reader where they are. Whatever takes the newest out of view
// ends the going with it, be it a wheel, a finger, a key or the cursor of a screen reader, which a browser doesn't tell of.
// Only new rows and changed heights don't: the list makes up for them.

/** Less than this is no distance: browsers round. */
export const AT_END = 2;

/** So many milliseconds after heights changed, the list has made up for it even on a slow device. */
export const CALM_AFTER = 400;

/** What of the list is in view, and when: how far the reader is from its end, and what may change that without them. */
export type Sight = { left: number; height: number; window: number; at: number };

export type Place = {
  /** With the newest message; wherever the reader is; or on the way to what they asked for. */
  state: 'following' | 'reading' | 'led';
  /** A finger or a wheel is at the list, so that it isn't the list itself that moves. */
  isHeld: boolean;
  /** When it was last looked at. */
  sight?: Sight;
  /** When heights changed last. */
  changedAt: number;
  /** How far the reader has gone from the end while they changed. */
  risen: number;
};

/** A list begins at the newest message, or at one that its reader was led to. */
export const begin = (isLed: boolean): Place => ({
  state: isLed ? 'led' : 'following',
  isHeld: false,
  changedAt: 0,
  risen: 0,
});

/** How far the reader has gone from the end, beyond what new or higher rows and a lower window have put between. */
const findRise = (before: Sight, now: Sight) =>
  now.left - before.left - Math.max(0, now.height - before.height) - Math.max(0, before.window - now.window);

/** Heights changed since, and the list may not have made up for it yet: what it shows now says little. */
export const isUnsteady = ({ sight: before }: Place, now: Sight) =>
  !before || Math.abs(before.height - now.height) >= 1 || before.window !== now.window;

/** The list has moved or changed. `isLive` where it ends with the newest message there is. */
export function see(place: Place, sight: Sight, isLive: boolean): Place {
  const { state, isHeld, sight: before } = place;
  const isSteady = !isUnsteady(place, sight);
  const changedAt = isSteady ? place.changedAt : sight.at;
  const seen = { ...place, sight, changedAt, risen: 0 };
  if (state === 'led' || !before) return seen;
  const rise = findRise(before, sight);
  const risen = Math.max(0, place.risen + rise);
  if (isHeld ? rise > 0 : isSteady && risen > AT_END) return { ...seen, state: 'reading' };
  if (!isSteady) return { ...seen, risen };
  // Lower rows above take whoever reads near the end there, until the list has made up for them.
  const isBack = before.left > AT_END || sight.at - changedAt >= CALM_AFTER;
  if (sight.left <= AT_END && isBack) return { ...seen, state: isLive ? 'following' : 'reading' };
  return seen;
}

/** The same where nothing leads the reader on any more: what they were led to may be the newest message. */
export const arrive = (place: Place, sight: Sight, isLive: boolean): Place =>
  see(place.state === 'led' ? { ...place, state: 'reading' } : place, sight, isLive);

/** The reader takes the list in hand, wherever it was going. */
export const hold = (place: Place): Place => ({
  ...place,
  state: place.state === 'led' ? 'reading' : place.state,
  isHeld: true,
});

/** What moves a list at its end from now on are new rows. */
export const release = (place: Place): Place =>
  place.state === 'following' ? { ...place, isHeld: false } : place;

export const lead = (place: Place): Place => ({ ...place, state: 'led', isHeld: false });
