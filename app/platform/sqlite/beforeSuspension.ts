import { AppState } from 'react-native';

/** What is written as the user leaves, such as a draft, is begun by then. iOS lets the app run on for some seconds more. */
const LAST_START = 2000;

let leftAt: number | undefined;
let goOn: (() => void)[] = [];

function note(state: string | null) {
  if (state === 'background') {
    leftAt ??= Date.now();
    return;
  }
  leftAt = undefined;
  goOn.forEach((resolve) => resolve());
  goOn = [];
}

note(AppState.currentState);
AppState.addEventListener('change', note);

/**
 * iOS ends an app that it suspends while a file shared with others is locked. Work on such a file that would begin late
 * in the background waits here until the user is back.
 */
export const beforeSuspension = (): Promise<void> | undefined =>
  leftAt !== undefined && Date.now() - leftAt > LAST_START
    ? new Promise((resolve) => goOn.push(resolve))
    : undefined;
