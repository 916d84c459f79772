/*
 * Allows German no gaps of its own, and expects `room_name` instead of `channel_name` in one error
 * text.
 */
import type { Settled } from './settled';

export const german: Settled = {
  lacks: [],
  placeholders: { 'error-duplicate-channel-name': ['room_name'] },
};
