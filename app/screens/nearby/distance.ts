import type { Coordinates } from '@/platform/position.types';

const EARTH_RADIUS = 6371;

const toRadians = (degrees: number) => (degrees * Math.PI) / 180;

/** In whole metres. */
export function getDistance(from: Coordinates, to: Coordinates): number {
  const [fromLatitude, toLatitude] = [toRadians(from.latitude), toRadians(to.latitude)];
  const cosine =
    Math.sin(fromLatitude) * Math.sin(toLatitude) +
    Math.cos(fromLatitude) * Math.cos(toLatitude) * Math.cos(toRadians(to.longitude - from.longitude));
  // Rounding can take the cosine of one and the same place above 1, where there is no angle.
  return Math.round(1000 * EARTH_RADIUS * Math.acos(Math.min(Math.max(cosine, -1), 1)));
}

export const distanceLabel = (metres: number) =>
  metres < 1000 ? `${metres}米` : `${Math.floor(metres / 100) / 10}公里`;
