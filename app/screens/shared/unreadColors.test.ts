import { themes } from '@/theme';

import { getUnreadStyle, type Unread } from './unreadColors';

const { unreadColor, mentionMeColor, mentionGroupColor, tunreadColor } = themes.light;

it.each<[Unread, string | undefined]>([
  [{}, undefined],
  [{ unread: -1, userMentions: 1, tunread: [] }, undefined],
  [{ unread: 5 }, unreadColor],
  [{ unread: 5, userMentions: 1, groupMentions: 1 }, mentionMeColor],
  [{ unread: 5, groupMentions: 1 }, mentionGroupColor],
  [{ unread: 5, tunread: ['a'] }, tunreadColor],
  [{ unread: 0, tunread: ['a'], tunreadGroup: ['a'] }, mentionGroupColor],
])('%j is marked in %s', (room, color) => {
  expect(getUnreadStyle({ ...room, theme: 'light' }).backgroundColor).toBe(color);
});
