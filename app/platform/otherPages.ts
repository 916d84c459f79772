/*
 * Nobody is told of the user here: entering hands back a function without effect, and the time is
 * 0 for every name.
 */
import type { OtherPages } from './otherPages.types';

export const otherPages: OtherPages = { enter: () => () => {}, lastSeen: () => 0 };
