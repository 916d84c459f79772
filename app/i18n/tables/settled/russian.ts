/*
 * Allows Russian no gaps of its own and no placeholder names that differ from the common ones.
 */
import type { Settled } from './settled';

export const russian: Settled = {
  lacks: [],
};
