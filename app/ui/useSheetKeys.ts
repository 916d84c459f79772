import type { UseSheetKeys } from './useSheetKeys.types';

/** On a phone the system leads the focus. */
export const useSheetKeys: UseSheetKeys = () => {};
