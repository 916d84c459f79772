import type { UseWheel } from './useWheel.types';

/** Fingers do it on a phone. */
export const useWheel: UseWheel = () => {};
