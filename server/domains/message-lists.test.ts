/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, start, stop } from '../test-client';

afterEach(stop);

/**
 * Only ids are taken from here, and they must be the ones that the started server uses.
 */
const { rooms, users } = findSeed('demo')();
const roomId = rooms.named('mist-launch')?._id ?? '';
const me = users.named('demo')?._id;

const list = (query: object, more = {}) =>
  act('demo', 'GET groups.messages', { roomId, query: JSON.stringify(query), ...more });

it('lists messages by what is on them, the newest first', async () => {
  await start();
  const { messages } = await act('demo', 'GET groups.history', { roomId, count: 3 });
  for (const { _id } of messages) await act('demo', 'POST chat.starMessage', { messageId: _id });
  const starred = { 'starred._id': { $in: [me] } };
  // All three stars count in the total, while offset 2 skips the two newest and leaves
  // messages[2].
  expect(await list(starred, { offset: 2 })).toMatchObject({
    total: 3,
    messages: [{ _id: messages[2]._id }],
  });
  // This message already has a star from "demo". With two stars it must still be counted once.
  await act('second', 'POST chat.starMessage', { messageId: messages[0]._id });
  expect((await list(starred)).total).toBe(3);
  expect((await list({ 'mentions._id': { $in: [me] } })).messages[0].msg).toContain('@demo');

  const { files } = await act('demo', 'GET groups.files', { roomId });
  // A file's id leads back to the message that carries it, whose time and sender must be those in
  // the file list.
  const carrier = (await list({ 'file._id': files[0]._id })).messages;
  expect(carrier).toMatchObject([{ ts: files[0].uploadedAt, u: files[0].user }]);
});

it('translates what it knows, for those who want it', async () => {
  await start();
  const save = (...params: string[]) => act('demo', 'method autoTranslate.saveSettings', [roomId, ...params]);
  const write = async (msg: string) =>
    (await act('second', 'POST chat.sendMessage', { message: { rid: roomId, msg } })).message;
  // Written before "demo" turns translation on, so it has none yet; it serves again further down.
  const before = await write('Good morning');
  expect(before.translations).toBeUndefined();
  await save('autoTranslate', '1');
  await save('autoTranslateLanguage', 'zh');
  expect((await write('Good morning')).translations).toEqual({ zh: '早上好' });
  await act('demo', 'method autoTranslate.translateMessage', [before, 'ja']);
  const { message } = await act('demo', 'GET chat.getMessage', { msgId: before._id });
  // Only the language asked for is there: the later setting "zh" has not reached back to this
  // message.
  expect(message.translations).toEqual({ ja: 'おはようございます' });
});
