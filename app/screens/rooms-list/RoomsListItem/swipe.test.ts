import { releaseSwipe, type SwipeAction } from './swipe';

type Case = [rest: number, translation: number, to: number, ...action: SwipeAction[]];

it.each<Case>([
  [0, 100, 80],
  [0, 239, 80],
  [0, 240, 0, 'toggleRead'],
  [0, -100, -160],
  [0, -239, -160],
  [0, -240, 0, 'hide'],
  [0, 0, 0],
  [80, -41, 0],
  [80, -40, 80],
  [80, 160, 80],
  [80, 161, 0, 'toggleRead'],
  [-160, 81, 0],
  [-160, 80, -160],
  [-160, -80, -160],
  [-160, -81, 0, 'hide'],
])('from %s by %s comes to rest at %s', (rest, translation, to, ...[action]) => {
  expect(releaseSwipe(rest, translation, false)).toEqual({ rest: to, action });
});

it.each<Case>([
  [0, 100, 160],
  [0, 240, 0, 'hide'],
  [0, -100, -80],
  [0, -240, 0, 'toggleRead'],
  [160, 81, 0, 'hide'],
  [-80, 1, 0],
  [-80, -160, -80],
  [-80, -161, 0, 'toggleRead'],
])('right to left: from %s by %s comes to rest at %s', (rest, translation, to, ...[action]) => {
  expect(releaseSwipe(rest, translation, true)).toEqual({ rest: to, action });
});
