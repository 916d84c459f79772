/** Runs again and again, also while the app is out of sight. Answers how to end it. */
export type Repeat = (run: () => void, milliseconds: number) => () => void;
