import type { LastMessage } from '@/database';
import { setLanguage } from '@/i18n';

import { lastMessageText } from './lastMessageText';

beforeAll(() => setLanguage('zh-CN'));

const me = { _id: '1', username: 'demo', name: '演示' };
const other = { _id: '2', username: 'second', name: '李雷' };
const picture = [{ image_url: '/file-upload/1/lamp.png' }];

it.each<[string, string, Partial<LastMessage> | undefined]>([
  ['c', '没有消息', undefined],
  ['c', '没有消息', { u: other, msg: '置顶的', pinned: true }],
  ['c', '没有消息', { msg: '没有作者' }],
  ['c', '我: 你好', { u: me, msg: '你好' }],
  ['d', '我: 你好', { u: me, msg: '你好' }],
  ['p', '李雷: 你好', { u: other, msg: '你好' }],
  ['d', '你好', { u: other, msg: '你好' }],
  ['p', 'second: 你好', { u: { _id: '2', username: 'second' }, msg: '你好' }],
  ['d', '我 寄送了一个附件', { u: me, msg: '', attachments: picture }],
  ['d', '李雷 寄送了一个附件', { u: other, attachments: picture }],
  ['p', '李雷: 看这个', { u: other, msg: '看这个', attachments: picture }],
  ['p', '我: 此处无法显示这条消息', { u: me, msg: '', attachments: [] }],
  [
    'p',
    '李雷: 周五去哪',
    { u: other, msg: '', blocks: [{ type: 'section', text: { text: '**周五去哪**' } }] },
  ],
  ['p', '李雷: 加密消息', { u: other, t: 'e2e', msg: 'wXmPq7dK2L', e2e: 'pending' }],
  ['d', '秘密', { u: other, t: 'e2e', msg: '秘密', e2e: 'done' }],
  ['c', 'demo 开始通话', { u: me, t: 'jitsi_call_started', msg: '' }],
])('in a room of type "%s" it reads "%s"', (type, text, message) => {
  const lastMessage = message && { _id: 'm', ...message };
  expect(lastMessageText(lastMessage, { type, userId: '1' })).toBe(text);
});
