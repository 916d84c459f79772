/**
 * Runs at once or, while an input method composes a word, when that stands: half of it is nothing to ask a server for.
 * Answers how to call it off.
 */
export type AfterComposing = (run: () => void) => () => void;
