/*
 * Asks findWay for routes in a navigation state built by hand, with no navigator mounted. The tree
 * nests a drawer, tabs and stacks, and its focus picks which drawer screen and which tab are in
 * front. The homes are passed in as an argument, so the shared homesRef plays no part.
 */
import { findWay } from './NavigationService';

/**
 * Sheet and Contacts stay in routeNames but get no route, as a screen does that is declared and
 * not yet opened. Both come last in their navigators, so the index still fits.
 */
const navigator = (key: string, routes: Record<string, object | undefined>, index = 0, type = 'stack') => ({
  key,
  type,
  index,
  routeNames: Object.keys(routes),
  routes: Object.entries(routes)
    .filter(([name]) => name !== 'Sheet' && name !== 'Contacts')
    .map(([name, state]) => ({ name, state })),
});

/** Neither the sheet nor the contacts tab has been opened yet. */
const createTree = (focus: { drawer?: number; tab?: number } = {}) => {
  const chats = navigator('chats', { RoomsListView: undefined, RoomView: undefined, PickerView: undefined });
  const profile = navigator('profile', { ProfileView: undefined, PickerView: undefined });
  const tabs = { Chats: chats, Profile: profile, Contacts: undefined };
  const admin = navigator('admin', { AdminPanelView: undefined });
  const inDrawer = { Tabs: navigator('tabs', tabs, focus.tab, 'tab'), Profile: undefined, Admin: admin };
  return navigator('root', {
    Drawer: navigator('drawer', inDrawer, focus.drawer),
    StatusView: undefined,
    Sheet: undefined,
  });
};

const homes = {
  RoomView: 'Chats',
  PickerView: 'Chats',
  ColumnView: 'Drawer',
  ShareView: 'Sheet',
  ContactsView: 'Contacts',
};

// With the drawer's Admin in front, the search outward never meets the tabs, so "Profile" goes to
// the drawer. PickerView has Chats for its home, yet the stack in front wins.
it.each([
  ['a screen of the stack in front', 'PickerView', { tab: 1 }, { target: 'profile' }],
  ['a screen of another tab', 'RoomView', { tab: 1 }, { target: 'chats' }],
  ['the nearest of two navigators, from a tab', 'Profile', {}, { target: 'tabs' }],
  ['the nearest of two navigators, from the drawer', 'Profile', { drawer: 2 }, { target: 'drawer' }],
  ['a screen over everything', 'StatusView', {}, { target: 'root' }],
  ['an unknown name', 'Nowhere', {}, { target: undefined }],
])('%s is found', (_case, name, focus, way) => {
  expect(findWay(createTree(focus) as never, name, { a: 1 }, homes)).toEqual({
    name,
    params: { a: 1 },
    ...way,
  });
});

it.each([
  ['opens a sheet at the screen', 'ShareView', 'Sheet', 'root', true],
  ['opens a tab with its first screen below', 'ContactsView', 'Contacts', 'tabs', false],
])('%s', (_case, name, home, target, initial) => {
  const way = { name: home, params: { screen: name, params: { a: 1 }, initial }, target };
  expect(findWay(createTree() as never, name, { a: 1 }, homes)).toEqual(way);
});

it('uncovers a screen that always stands there', () => {
  // The Drawer is open but declares no ColumnView, so the way ends there, without params.
  expect(findWay(createTree() as never, 'ColumnView', undefined, homes)).toEqual({
    name: 'Drawer',
    target: 'root',
  });
});
