import type { UseFocusReturn } from './useFocusReturn.types';

/** On a phone the system leads the focus. */
export const useFocusReturn: UseFocusReturn = () => {};
