/*
 * Stores the caller's coordinates and finds other users within a given distance of a place. Both
 * calls pass their input through `coordinates`, which throws on anything out of range before it is
 * stored or searched with. The search measures from the place in the request, not from the
 * caller's stored location, then sorts by distance and pages the result.
 */
import { CallError } from '../calls/errors';
import type { Coordinates } from '../workspace/types';
import { publicRecord } from '../workspace/user-records';
import { page } from './paging';
import type { Services } from './services';

const EARTH_RADIUS = 6_371_000;

/** People who have shared where they are, found by their distance in metres. */
export function addPeopleNearby({ calls }: Services) {
  calls.rest('POST users.location', ({ user, body }) => {
    user.location = coordinates(body.coordinates);
  });

  calls.rest('POST users.nearest', ({ workspace, user, body, query }) => {
    const place = coordinates(body.coordinates);
    // Users without a shared location or a user name are left out, as is the caller. A missing
    // `distance` becomes NaN, with which every comparison is false, so nobody is found.
    const near = workspace.users
      .all()
      .flatMap((other) =>
        other.location && other !== user && other.username
          ? { other, location: other.location, distance: distance(place, other.location) }
          : [],
      )
      .filter((found) => found.distance <= Number(body.distance))
      .sort((a, b) => a.distance - b.distance);
    const { part, ...numbers } = page(near, query);
    return { users: part.map(({ other, location }) => ({ ...publicRecord(other), location })), ...numbers };
  });
}

function coordinates(given: unknown): Coordinates {
  const [longitude, latitude] = Array.isArray(given) ? given.map(Number) : [];
  // Missing entries become NaN and fail the comparison, so [10] is refused just like [200, 10].
  if (Math.abs(longitude ?? NaN) <= 180 && Math.abs(latitude ?? NaN) <= 90) return given as Coordinates;
  throw new CallError('error-invalid-params', 'The coordinates are a longitude and a latitude');
}

function distance(from: Coordinates, to: Coordinates): number {
  const [fromEast, fromNorth, toEast, toNorth] = [...from, ...to].map((degrees) => (degrees * Math.PI) / 180) as [
    number, number, number, number,
  ]; // prettier-ignore
  const half = (angle: number) => Math.sin(angle / 2) ** 2;
  // The haversine formula on angles in radians. Two points one degree of latitude apart on the
  // same meridian come out at about 111,195 metres.
  const part = half(toNorth - fromNorth) + Math.cos(fromNorth) * Math.cos(toNorth) * half(toEast - fromEast);
  return 2 * EARTH_RADIUS * Math.asin(Math.sqrt(part));
}
