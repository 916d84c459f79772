import type { UseInert } from './useInert.types';

/** On a phone `aria-hidden` is enough. */
export const useInert: UseInert = () => {};
