/*
 * Keeps the forms' tap handling but swaps in the lists' dismiss mode.
 */
import { listDismissMode, scrollPersistTaps } from './scrollPersistTaps';

export const listPersistTaps = { ...scrollPersistTaps, keyboardDismissMode: listDismissMode } as const;
