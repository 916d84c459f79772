/*
 * Checks how rooms are shared out among the tabs, how their unread counts add up, and which rooms
 * count as risen between two orders of a list. The sharing tests use one fixture, where each room
 * id names the case it stands for.
 */
import { countUnread, findRisen, shareOut } from './roomTabs';

/**
 * A public channel with one unread message, unless `fields` says otherwise.
 */
const room = (rid: string, fields: object = {}) => ({ rid, t: 'c', unread: 1, ...fields });
const ids = (rooms: { rid: string }[]) => rooms.map(({ rid }) => rid).join(' ');

const rooms = [
  room('channel'),
  room('GENERAL', { unread: 100 }),
  room('group', { t: 'p' }),
  room('person', { t: 'd', uids: ['me', 'you'] }),
  room('myself', { t: 'd', uids: ['me'], unread: 100 }),
  room('membersUnknown', { t: 'd' }),
  room('favourite', { t: 'd', uids: ['me', 'she'], f: true }),
  room('team', { teamMain: true }),
  room('discussion', { t: 'p', prid: 'channel', unread: 3 }),
  room('teamDiscussion', { t: 'p', prid: 'channel', teamMain: true, unread: 5 }),
  room('visitor', { t: 'l', unread: 100 }),
  room('visitorDiscussion', { t: 'l', prid: 'visitor', unread: 7 }),
];

test('shares the rooms out, favourites first', () => {
  const tabs = shareOut(rooms, ['user']);
  expect(ids(tabs.direct)).toBe('favourite person membersUnknown');
  expect(ids(tabs.teams)).toBe('team teamDiscussion');
  expect(ids(tabs.channels)).toBe('channel group');
  expect(ids(tabs.discussions)).toBe('discussion teamDiscussion visitorDiscussion');
  // `teamDiscussion` stands in two tabs, so its 5 count twice: teams 1 + 5, discussions 3 + 5 + 7,
  // and again in the total of 26. The three rooms with 100 unread are in no tab and would show at
  // once.
  expect(countUnread(tabs)).toEqual({ direct: 3, teams: 6, channels: 2, discussions: 15, all: 26 });
});

test('agents see no conversations with visitors', () => {
  expect(ids(shareOut(rooms, ['livechat-agent']).discussions)).toBe('discussion teamDiscussion');
});

// Third row, read from the end: d and b keep their order, e is new and so has risen, a is fine,
// and c (place 2) stands above a (place 0), so it has risen. New rooms at the very end, as in the
// last row, have passed nobody.
test.each([
  ['a b c d', 'd a b c', 'd'],
  ['a b c d', 'b c d', ''],
  ['a b c d', 'c a e b d', 'c e'],
  ['a b', 'a b c d', ''],
])('from %s to %s have risen: %s', (before, after, risen) => {
  const toRooms = (names: string) => names.split(' ').map((rid) => ({ rid }));
  expect([...findRisen(toRooms(before), toRooms(after))].sort().join(' ')).toBe(risen);
});
