import { keepPlaces } from './places';

const waiting = (id: string, ts: number) => ({ id, ts, isWaiting: true });
const failed = (id: string, ts: number) => ({ id, ts, isWaiting: false });

// What is not sent yet in its order, the server's times of what arrives, and the times that all have then.
test.each([
  [
    'the first of many arrives late',
    [waiting('a', 1), waiting('b', 2), waiting('c', 3)],
    { a: 50 },
    [50, 51, 52],
  ],
  ['others write meanwhile', [failed('a', 1), waiting('b', 2)], { other: 50 }, [1, 51]],
  ['an old page comes', [failed('a', 10), waiting('b', 20)], { old: 1, older: 0 }, [10, 20]],
  ['one arrived before the app ended', [failed('a', 1), failed('b', 2)], { a: 50 }, [50, 51]],
  [
    'the device’s clock is fast',
    [failed('a', 90), waiting('b', 91), waiting('c', 92)],
    { b: 50 },
    [49, 50, 92],
  ],
])('nothing changes its place when %s', (_name, unsent, arrived, times) => {
  expect(keepPlaces(unsent, new Map(Object.entries(arrived)))).toEqual(times);
});
