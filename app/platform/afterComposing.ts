import type { AfterComposing } from './afterComposing.types';

/** A phone doesn't tell whether a word is being composed. */
export const afterComposing: AfterComposing = (run) => {
  run();
  return () => {};
};
