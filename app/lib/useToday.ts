import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

const MINUTE = 60_000;

const readDay = () => new Date().toDateString();

// Compared by the clock, since a timer until midnight stands still while the device sleeps.
function subscribe(onChange: () => void) {
  const timer = setInterval(onChange, MINUTE);
  const appState = AppState.addEventListener('change', onChange);
  return () => {
    clearInterval(timer);
    appState.remove();
  };
}

/** Draws anew whatever says "yesterday" once the day is another. */
export const useToday = () => useSyncExternalStore(subscribe, readDay);
