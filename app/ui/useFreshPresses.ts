import type { UseFreshPresses } from './useFreshPresses.types';

/** On a phone a press belongs to where it began. */
export const useFreshPresses: UseFreshPresses = () => {};
