/*
 * Asks for permission, then answers with a position the system already knows, or measures one when
 * it knows none that is recent enough.
 */
import {
  Accuracy,
  getCurrentPositionAsync,
  getLastKnownPositionAsync,
  requestForegroundPermissionsAsync,
} from 'expo-location';

import { Failure } from './failure';
import type { Position } from './position.types';

/** Where somebody was a moment ago is near enough, and known at once. */
const RECENT = { maxAge: 5 * 60 * 1000 };

export const position: Position = {
  async get() {
    // Stays outside the try, or a refusal would be turned into Position_unknown.
    const { granted } = await requestForegroundPermissionsAsync();
    if (!granted) throw new Failure('Position_refused');
    try {
      // Null when nothing from the last five minutes is known; only then is the slower measurement
      // started.
      const known = await getLastKnownPositionAsync(RECENT);
      const { coords } = known ?? (await getCurrentPositionAsync({ accuracy: Accuracy.Balanced }));
      return coords;
    } catch (error) {
      throw new Failure('Position_unknown', String(error));
    }
  },
};
