/*
 * Allows French no gaps of its own, and has one error text filled from `room_name` instead of
 * `channel_name`.
 */
import type { Settled } from './settled';

export const french: Settled = {
  lacks: [],
  placeholders: { 'error-duplicate-channel-name': ['room_name'] },
};
