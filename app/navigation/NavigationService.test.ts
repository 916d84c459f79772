import { findOwner } from './NavigationService';

const navigator = (key: string, routes: Record<string, object | undefined>, index = 0) => ({
  key,
  index,
  routeNames: Object.keys(routes),
  routes: Object.entries(routes).map(([name, state]) => ({ name, state })),
});

const createTree = (focus: { drawer?: number; tab?: number } = {}) => {
  const chats = navigator('chats', { RoomsListView: undefined, RoomView: undefined, PickerView: undefined });
  const profile = navigator('profile', { ProfileView: undefined, PickerView: undefined });
  const tabs = navigator('tabs', { Chats: chats, Profile: profile }, focus.tab);
  const admin = navigator('admin', { AdminPanelView: undefined });
  const drawer = navigator('drawer', { Tabs: tabs, Profile: undefined, Admin: admin }, focus.drawer);
  return navigator('root', { Drawer: drawer, StatusView: undefined });
};

it.each([
  ['a screen of the stack in front', 'PickerView', { tab: 1 }, 'profile'],
  ['a screen of another tab', 'RoomView', { tab: 1 }, 'chats'],
  ['the nearest of two navigators, from a tab', 'Profile', {}, 'tabs'],
  ['the nearest of two navigators, from the drawer', 'Profile', { drawer: 2 }, 'drawer'],
  ['a screen over everything', 'StatusView', {}, 'root'],
  ['an unknown name', 'Nowhere', {}, undefined],
])('%s is found', (_case, name, focus, owner) => {
  expect(findOwner(createTree(focus) as never, name)?.key).toBe(owner);
});
