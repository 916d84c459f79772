/*
 * Checks what is derived from a room's stored fields: its title, the other member, whether it is
 * read, its picture key and its links. Most results turn on whether the room is a group chat,
 * which means more than two ids or usernames, and on its type.
 */
import {
  getPermalinkMessage,
  getRoomAvatar,
  getRoomTitle,
  getUidDirectMessage,
  isRead,
  type RoomNaming,
} from './rooms';

/**
 * The names are out of alphabetical order and include the user's own, so a title shows both the
 * sorting and the leaving out.
 */
const three = { t: 'd', uids: ['me', 'b', 'c'], usernames: ['me', 'zoe', 'ann'] };

test.each<[string, RoomNaming, Record<string, unknown>, string]>([
  ['a nameless group chat: the others, sorted', three, {}, 'ann, zoe'],
  ['a group chat with a name', { ...three, name: 'plans' }, {}, 'plans'],
  [
    'direct messages: the full name whatever the settings say',
    { t: 'd', name: 'li', fname: '李雷' },
    {},
    '李雷',
  ],
  [
    'direct messages without a full name',
    { t: 'd', name: 'li', fname: '' },
    { UI_Use_Real_Name: true },
    'li',
  ],
  ['a channel', { t: 'c', name: 'news', fname: 'News!' }, {}, 'news'],
  [
    'a channel with special characters',
    { t: 'c', name: 'news', fname: 'News!' },
    { UI_Allow_room_names_with_special_chars: true },
    'News!',
  ],
  ['a discussion', { t: 'p', name: 'x7Gh', fname: 'Budget', prid: 'r' }, {}, 'Budget'],
])('title of %s', (_, room, settings, title) => {
  expect(getRoomTitle(room, settings, 'me')).toBe(title);
});

// Without a list of members, the own id is cut out of the room's id, wherever it stands: `otherme`
// and `meother` both give `other`. An empty list counts as none. With two equal ids no other is
// found, so the answer is the own id.
test.each<[string, RoomNaming | undefined, string | undefined]>([
  ['known by its id alone', { t: 'd', rid: 'otherme' }, 'other'],
  ['stored with an empty list', { t: 'd', rid: 'meother', uids: [] }, 'other'],
  ['with its members', { t: 'd', uids: ['me', 'other'] }, 'other'],
  ['with oneself', { t: 'd', uids: ['me', 'me'] }, 'me'],
  ['of three', three, undefined],
  ['that is no conversation', { t: 'c', rid: 'r' }, undefined],
  ['that is missing', undefined, undefined],
])('other member of a room %s', (_, room, uid) => {
  expect(getUidDirectMessage(room, 'me')).toBe(uid);
});

test('only an open room that is not archived can be unread', () => {
  expect(isRead({ open: true, unread: 1 })).toBe(false);
  expect(isRead({ open: true, alert: true, unread: 0 })).toBe(false);
  expect(isRead({ open: true, archived: true, unread: 1 })).toBe(true);
  expect(isRead({ open: false, unread: 1 })).toBe(true);
});

// The number of members comes first, then all usernames in stored order, the own one included,
// unlike in the title.
test('picture key of a group chat', () => {
  expect(getRoomAvatar(three)).toBe('3me,zoe,ann');
});

test('a link names a group chat by its id, any other room by its name', () => {
  const server = 'https://chat.example';
  expect(getPermalinkMessage(server, { ...three, rid: 'r', name: 'plans' }, 'm')).toBe(
    `${server}/direct/r?msg=m`,
  );
  // An unencoded question mark in the name would begin the query too early, and `msg` would no
  // longer be found.
  expect(getPermalinkMessage(server, { t: 'p', name: 'a b?c' }, 'm')).toBe(`${server}/group/a%20b%3Fc?msg=m`);
  // Brackets are encoded in the name and in the message id alike, since either could end a link
  // within a message's text.
  expect(getPermalinkMessage(server, { t: 'p', name: 'a)' }, '(m')).toBe(`${server}/group/a%29?msg=%28m`);
});
