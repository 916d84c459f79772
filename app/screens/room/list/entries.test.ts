import type { RowMessage } from '@/screens/message/MessageContext';

import { findFirstUnread, isLine, toEntries } from './entries';

const row = (id: string, minute: number, author: string, t: string | null = null) => ({
  id,
  t,
  ts: new Date(minute * 60_000),
  u: { _id: author },
});

test('the unread line stands above the first message of others that came then or later', () => {
  const rows = [
    row('read', 1, 'other'),
    row('own', 2, 'me'),
    row('marker', 3, 'other', 'load_more'),
    row('first', 4, 'other'),
    row('second', 5, 'other'),
  ];
  expect(findFirstUnread(rows, 60_001, 'me')).toBe('first');
  expect(findFirstUnread(rows, 5 * 60_000, 'me')).toBe('second');
  expect(findFirstUnread(rows, 5 * 60_000 + 1, 'me')).toBeUndefined();
});

test('a line tells of each new day, also where history is missing', () => {
  const DAY = 24 * 60;
  const rows = [
    row('old', 0, 'other'),
    row('gap after', 1, 'other', 'load_next_chunk'),
    row('gap before', 9 * DAY, 'other', 'load_more'),
    row('new', 9 * DAY + 1, 'other'),
    row('unread', 9 * DAY + 2, 'other'),
  ] as unknown as RowMessage[];
  const entries = toEntries(rows, 'unread');
  const shown = entries.map((entry) =>
    isLine(entry) ? [entry.day?.getTime(), entry.isUnread] : entry.record.id,
  );
  expect(shown).toEqual([
    [0, false],
    'old',
    'gap after',
    [9 * DAY * 60_000, false],
    'gap before',
    'new',
    [undefined, true],
    'unread',
  ]);
});
