/*
 * Allows Dutch no gaps of its own, and one error text that takes `room_name` where the common list
 * says `channel_name`.
 */
import type { Settled } from './settled';

export const dutch: Settled = {
  lacks: [],
  placeholders: { 'error-duplicate-channel-name': ['room_name'] },
};
