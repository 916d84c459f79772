import type { UseWheelAlong } from './useWheelAlong.types';

/** Fingers do it on a phone. */
export const useWheelAlong: UseWheelAlong = () => {};
