import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

const MINUTE = 60_000;

/** The day, and the time zone that it is told in. */
const readDay = () => `${new Date().toDateString()} ${new Date().getTimezoneOffset()}`;

const followers = new Set<() => void>();
const tell = () => followers.forEach((follower) => follower());

// Compared by the clock, since a timer until midnight stands still while the device sleeps.
function watchClock() {
  const timer = setInterval(tell, MINUTE);
  const appState = AppState.addEventListener('change', tell);
  return () => {
    clearInterval(timer);
    appState.remove();
  };
}

let stop: (() => void) | undefined;

function follow(follower: () => void) {
  followers.add(follower);
  stop ??= watchClock();
  return () => {
    followers.delete(follower);
    if (followers.size) return;
    stop?.();
    stop = undefined;
  };
}

/** Draws anew whatever tells a day or a time once the day is another, or whoever reads it is in another time zone. */
export const useToday = () => useSyncExternalStore(follow, readDay);
