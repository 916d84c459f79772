/*
 * Checks row by row which fields of a server's record a set of fetched settings changes. Since
 * toEqual compares the whole result, a field that should have been left alone fails the row too.
 */
import { serverRecordChanges } from './serverRecordChanges';

const change = (row: { autoLock: boolean; autoLockTime: number | null }, settings: Record<string, unknown>) =>
  serverRecordChanges(
    'https://chat.example.com',
    row,
    Object.entries(settings).map(([_id, value]) => ({ _id, value: value as never })),
  );
const unlocked = { autoLock: false, autoLockTime: null };
const locked = { autoLock: true, autoLockTime: 300 };

// A demanded time counts only together with Force_Screen_Lock: 600 alone leaves the 300 of the
// locked row. A time of 0 gives 1800, but only to a row that has no time yet.
test.each([
  ["keeps the user's own lock", locked, { Force_Screen_Lock: false }, { autoLock: true }],
  ['switches a demanded lock on', unlocked, { Force_Screen_Lock: true }, { autoLock: true }],
  [
    'gives a lock without a time the usual one',
    unlocked,
    { Force_Screen_Lock_After: 0 },
    { autoLockTime: 1800 },
  ],
  ['leaves a chosen time', locked, { Force_Screen_Lock_After: 0 }, {}],
  ['ignores a time that is not demanded', locked, { Force_Screen_Lock_After: 600 }, {}],
  [
    'takes a demanded time',
    locked,
    { Force_Screen_Lock: true, Force_Screen_Lock_After: 600 },
    { autoLock: true, autoLockTime: 600 },
  ],
  [
    'falls back to the standard icon',
    unlocked,
    { Assets_favicon_512: { url: '', defaultUrl: 'images/icon.png' } },
    { iconURL: 'https://chat.example.com/images/icon.png' },
  ],
])('the record of a server %s', (_, row, settings, changes) => {
  expect(change(row, settings)).toEqual(changes);
});
