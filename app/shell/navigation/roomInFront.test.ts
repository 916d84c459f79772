/*
 * Checks which room counts as being in front, on navigation states built from short nested lists.
 */
import { findRoomInFront } from './roomInFront';

/**
 * A string is a screen without parameters, a list is a navigator, and an object is taken as it
 * stands.
 */
type Node = string | [string, ...Node[]] | { name: string; params?: object };
type Screen = { name: string; params?: object; state?: { routes: Screen[]; index: number } };

/** A navigator is a list of its name and its screens, of which the last is in front. */
const build = (node: Node): Screen => {
  if (typeof node === 'string') return { name: node };
  if (!Array.isArray(node)) return node;
  const [name, ...screens] = node;
  // ['TabNavigator', 'A', 'B'] becomes a route with the routes A and B and index 1, so B is in
  // front.
  return { name: name as string, state: { routes: screens.map(build), index: screens.length - 1 } };
};
/**
 * Without arguments it still has `params`, but with an undefined `rid`, unlike a route with no
 * `params` at all.
 */
const room = (rid?: string, tmid?: string) => ({ name: 'RoomView', params: { rid, tmid } });
const phone = (...screens: Node[]): Node[] => [
  ['DrawerNavigator', ['TabNavigator', ['ChatsStackNavigator', ...screens]]],
];

test.each<[string, Node[], object | null]>([
  ['a room', phone('RoomsListView', room('r')), { rid: 'r' }],
  ['its thread over it', phone('RoomsListView', room('r'), room('r', 't')), { rid: 'r', tmid: 't' }],
  ['its members over it', phone('RoomsListView', room('r'), 'RoomMembersView'), null],
  ['a picture over everything', [...phone(room('r')), 'AttachmentView'], null],
  ['a sheet beside it', [...phone(room('r')), ['ModalStackNavigator', 'RoomActionsView']], { rid: 'r' }],
  [
    'a picture over a sheet',
    [...phone(room('r')), ['ModalStackNavigator', 'SearchMessagesView'], 'AttachmentView'],
    null,
  ],
  ['the place for a room', phone(room()), null],
  ['a new conversation', phone({ name: 'RoomView' }), null],
  [
    'another tab',
    [['DrawerNavigator', ['TabNavigator', ['ChatsStackNavigator', room('r')], 'ContactsStackNavigator']]],
    null,
  ],
])('%s', (_name, screens, expected) => {
  // The search starts from the state inside InsideStack, not from a route.
  const root = build(['InsideStack', ...screens]).state;
  // `toEqual` passes over undefined properties, so { rid: 'r', tmid: undefined } matches { rid:
  // 'r' }.
  expect(findRoomInFront(root as never)).toEqual(expected);
});

test('before any screen is there', () => expect(findRoomInFront(undefined)).toBeNull());
