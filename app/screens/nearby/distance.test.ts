/*
 * Pins down how distances are labelled and measured, with the edges of the rounding and the case
 * of two equal places.
 */
import { distanceLabel, getDistance } from './distance';

// Kilometres are cut off and not rounded: 1999 / 100 gives 19 whole hundreds, hence 1.9.
it.each([
  [0, '0米'],
  [999, '999米'],
  [1000, '1公里'],
  [1099, '1公里'],
  [1100, '1.1公里'],
  [1999, '1.9公里'],
  [30000, '30公里'],
])('calls %i metres %s', (metres, label) => {
  expect(distanceLabel(metres)).toBe(label);
});

it('measures along the ground', () => {
  const from = { longitude: 120, latitude: 30 };
  // A degree of latitude is some 111 kilometres everywhere, one of longitude less towards the poles.
  expect(getDistance(from, { longitude: 120, latitude: 31 })).toBe(111195);
  // Cos 30° is about 0.87, which shortens the 111 kilometres to some 96.
  expect(getDistance(from, { longitude: 121, latitude: 30 })).toBe(96297);
});

it('finds no distance between a place and itself, wherever it is', () => {
  // Covers latitudes from 0 to 89.5 in half degrees, since the rounding error differs from place
  // to place.
  const places = Array.from({ length: 180 }, (_, index) => ({ longitude: index * 1.7, latitude: index / 2 }));
  expect(places.filter((place) => getDistance(place, { ...place }) !== 0)).toEqual([]);
});
