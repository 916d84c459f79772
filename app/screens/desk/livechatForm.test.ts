/*
 * Checks which of the typed fields `readChanges` sends for a visitor and a conversation.
 */
import { readChanges } from './livechatForm';

const roomUser = { _id: 'visitor', username: 'guest-1' };
/**
 * Tags are always given as "own", because they are sent whether touched or not.
 */
const read = (typed: Record<string, string>, room = {}) =>
  readChanges({ rid: 'room', room: { _id: 'room', t: 'l', ...room }, roomUser }, typed, ['own']);

// "room:name" must land in the conversation's `livechatData` without touching the visitor's name.
it('sends what was touched only, also what was emptied', () => {
  expect(
    read({ name: 'Li', email: '', topic: ' ', 'visitor:level': '', 'room:order': '7', 'room:name': 'x' }),
  ).toEqual({
    visitor: { _id: 'visitor', name: 'Li', email: '', livechatData: { level: '' } },
    conversation: { _id: 'room', topic: '', tags: ['own'], livechatData: { order: '7', name: 'x' } },
  });
});

it('keeps the number that text messages go to', () => {
  expect(read({ phone: '1' }).visitor).toHaveProperty('phone', '1');
  expect(read({ phone: '1' }, { sms: { from: '2' } }).visitor).not.toHaveProperty('phone');
});
