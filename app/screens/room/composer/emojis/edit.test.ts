/*
 * Checks `deleteLast` and `insert` on short texts in which a bar marks the cursor, both in what
 * goes in and in what is expected.
 */
import { deleteLast, insert } from './edit';

/** The bar stands for the cursor. */
const read = (marked: string) => ({ text: marked.replace('|', ''), cursor: marked.indexOf('|') });
/**
 * One known name is enough: `:shoudao:` goes as a whole, while `12:30:` loses just its last colon,
 * since `30` is no emoji.
 */
const isEmoji = (name: string) => name === 'shoudao';

it.each([
  ['你好😀|', '你好|'],
  ['👍🏽|再见', '|再见'],
  ['一家👨‍👩‍👧‍👦|', '一家|'],
  ['❤️❤️|', '❤️|'],
  ['🇨🇳🇨🇳|', '🇨🇳|'],
  ['1️⃣|', '|'],
  ['11|', '1|'],
  ['🏴󠁧󠁢󠁥󠁮󠁧󠁿|', '|'],
  ['cafe\u0301|', 'caf|'],
  ['第一行\n|第二行', '第一行|第二行'],
  [':shoudao::shoudao:|', ':shoudao:|'],
  ['12:30:|', '12:30|'],
  ['|😀', '|😀'],
])('%s less one sign is %s', (marked, expected) => {
  expect(deleteLast(read(marked), isEmoji)).toEqual(read(expected));
});

it('writes where the cursor stands, and moves it on', () => {
  expect(insert(insert(read('好|的'), '😀'), '👨‍👩‍👧')).toEqual(read('好😀👨‍👩‍👧|的'));
});
