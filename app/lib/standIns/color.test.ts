/*
 * Reads a colour for its own opacity, then with 0.3 in its place.
 */
import readColor from './color';

test.each([
  ['#000', 1, 'rgba(0, 0, 0, 0.3)'],
  ['#1D74F5', 1, 'rgba(29, 116, 245, 0.3)'],
  ['rgba(10, 20, 30, 0.2)', 0.2, 'rgba(10, 20, 30, 0.3)'],
  ['transparent', 0, 'rgba(0, 0, 0, 0.3)'],
])('reads %s', (color, opacity, thinned) => {
  // Opacity is kept as a byte: 0.2 is 51 of 255.
  expect(readColor(color).alpha()).toBeCloseTo(opacity);
  expect(readColor(color).alpha(0.3)).toBe(thinned);
});
