/*
 * Checks the geometry of the picture viewer with plain numbers, without rendering. Most cases
 * share a box of 400 by 800 and a picture that fits it at 400 by 200. Offsets count from the
 * middle of the box.
 */
import { findDetail, fitInto, FITTING, keepInside, largestScale, openAt, zoomAt } from './zoom';

const box = { width: 400, height: 800 };
const fitted = fitInto(box, { width: 1000, height: 500 });

it('fits the whole picture', () => {
  expect(fitted).toEqual({ width: 400, height: 200 });
});

it('keeps what lies under the fingers where it is', () => {
  const view = { scale: 1.5, x: 20, y: -10 };
  const point = { x: 80, y: 30 };
  // The spot of the picture under a point, in units of its fitted size. Here x is (80 - 20) / 1.5
  // = 40, and after the zoom (80 + 40) / 3 = 40 again.
  const spot = (at: typeof view) => [(point.x - at.x) / at.scale, (point.y - at.y) / at.scale];
  const [x, y] = spot(zoomAt(view, 3, point, 8));
  expect(x).toBeCloseTo(spot(view)[0]!);
  expect(y).toBeCloseTo(spot(view)[1]!);
});

// At scale 2 the picture is 800 by 400: x may go (800 - 400) / 2 = 200 either way, y nowhere. At 5
// the limits are 800 and 100.
it.each([
  ['no smaller than it fits', { scale: 0.2, x: 50, y: 50 }, { scale: 1, x: 0, y: 0 }],
  // Twice as wide as the box, and still lower than it.
  ['no edge inside the box', { scale: 2, x: 999, y: 999 }, { scale: 2, x: 200, y: 0 }],
  ['free where it is larger', { scale: 5, x: -300, y: 60 }, { scale: 5, x: -300, y: 60 }],
])('%s', (_, view, expected) => {
  expect(keepInside(view, box, fitted)).toEqual(expected);
});

it('opens a long screenshot at full width from its top, other pictures whole', () => {
  const long = { width: 1080, height: 13_800 };
  const { scale, x, y } = openAt(box, long);
  const { width, height } = fitInto(box, long);
  expect(width * scale).toBeCloseTo(box.width);
  // The offset less half the drawn height is the picture's top edge, which must meet that of the
  // box.
  expect([x, y - (height * scale) / 2]).toEqual([0, -box.height / 2]);
  expect(largestScale(box, { width, height })).toBeGreaterThan(scale);
  expect(openAt(box, { width: 1080, height: 2400 })).toEqual(FITTING);
  expect(openAt(box, { width: 1000, height: 500 })).toEqual(FITTING);
});

it('lays a picture out as fine as it is shown, as far as a phone can hold it', () => {
  expect([1, 1.2, 3].map((scale) => findDetail(scale, fitted, 3))).toEqual([1, 2, 3]);
  // 20 million pixels over 1200 by 600 allow a factor of about 5.27, cut to 5, which makes 18
  // million.
  const most = findDetail(100, fitted, 3);
  expect(most * most * 1200 * 600).toBeLessThan(25_000_000);
  expect(findDetail(8, { width: 4000, height: 3000 }, 3)).toBe(1);
});
