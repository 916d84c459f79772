import { findFirstUnread } from './entries';

const row = (id: string, minute: number, author: string, t: string | null = null) => ({
  id,
  t,
  ts: new Date(minute * 60_000),
  u: { _id: author },
});

test('the unread line stands above the first message of others that came later', () => {
  const rows = [
    row('read', 1, 'other'),
    row('own', 2, 'me'),
    row('marker', 3, 'other', 'load_more'),
    row('first', 4, 'other'),
    row('second', 5, 'other'),
  ];
  expect(findFirstUnread(rows, 60_000, 'me')).toBe('first');
  expect(findFirstUnread(rows, 5 * 60_000, 'me')).toBeUndefined();
});
