import type { UseTypedKeys } from './useTypedKeys.types';

/** A phone's keypad is all there is. */
export const useTypedKeys: UseTypedKeys = () => {};
