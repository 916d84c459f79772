import { store } from '@/store';

const isAway = () => !store.getState().app.foreground;

/** Notes from now on whether the user is in another app. */
export function watchAbsence() {
  let wasAway = isAway();
  let tellReturn = () => {};
  const stop = store.subscribe(() => {
    if (isAway()) wasAway = true;
    else tellReturn();
  });
  return {
    stop,
    /** Answers at once where the user never left, and else on the return. */
    async hasEnded(): Promise<boolean> {
      if (isAway()) await new Promise<void>((resolve) => (tellReturn = resolve));
      return wasAway;
    },
  };
}
