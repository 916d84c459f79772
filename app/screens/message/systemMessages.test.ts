/*
 * Checks the texts of system messages and the labels of message counts with the language set to
 * Chinese. One sample message serves all types, and the list of types itself drives the broadest
 * test, so a newly listed type is covered without being added here.
 */
import { setLanguage } from '@/i18n';

import { DISCUSSION, formatMessageCount, getInfoMessage, SYSTEM_MESSAGES, THREAD } from './systemMessages';

beforeAll(() => setLanguage('zh-CN'));

const message = { msg: 'alice', role: 'moderator', author: { username: 'bob' } };

// The role texts stay English in any language. The last row makes sure that a type named like an
// inherited object property finds no text.
it.each([
  ['subscription-role-added', 'alice was set moderator by bob'],
  ['subscription-role-removed', 'alice is no longer moderator by bob'],
  ['thread-created', ''],
  ['constructor', ''],
])('%s reads "%s"', (type, text) => {
  expect(getInfoMessage({ ...message, type })).toBe(text);
});

it('fills the text of every other type', () => {
  const others = SYSTEM_MESSAGES.filter((type) => type !== 'thread-created');
  for (const type of [...others, 'jitsi_call_started']) {
    const text = getInfoMessage({ ...message, type });
    // A brace left in the text means a placeholder that wasn't filled. The type is compared along
    // with it so that a failure names it.
    expect([type, text]).toEqual([type, expect.stringMatching(/^[^{}]+$/)]);
    // Whoever is named in the text must not be lost on the way.
    if (/^(r|ru|au|user-\w+|room_changed_(?!avatar)\w+)$/.test(type)) expect(text).toContain('alice');
  }
});

// 999 and 1000 lie on either side of the cap.
it.each([
  [0, DISCUSSION, '暂无消息'],
  [0, THREAD, undefined],
  [1, THREAD, '1 条回复'],
  [999, DISCUSSION, '999 条消息'],
  [1000, THREAD, '+999 条回复'],
] as const)('%s messages of a %s read "%s"', (count, kind, label) => {
  expect(formatMessageCount(count, kind)).toBe(label);
});
