/*
 * Checks `findLateKey` with what stood in the field, what was written into it and what the field
 * then reported. A key that came too early has to be put into the written text, and one in time
 * has to give nothing.
 */
import { findLateKey } from './lateKey';

const atEnd = (text: string) => ({ text, cursor: text.length });

it.each([
  ['sent, then a key too early', 'hello', atEnd(''), 'hellox', atEnd('x')],
  ['the same letter again, too early', 'a', atEnd(''), 'aa', atEnd('a')],
  ['the same letter again, in time', 'a', atEnd(''), 'a', undefined],
  ['another text, in time', 'hello', atEnd(''), 'you', undefined],
  ['a person chosen, then a key too early', '@fa', atEnd('@fanghai '), '@fan', atEnd('@fanghai n')],
  ['a person chosen, then a key in time', '@fa', atEnd('@fanghai '), '@fanghai n', undefined],
  [
    'chosen within a text',
    'hi @f all',
    { text: 'hi @fanghai  all', cursor: 12 },
    'hi @fx all',
    { text: 'hi @fanghai x all', cursor: 13 },
  ],
])('%s', (_, replaced, written, next, expected) => {
  expect(findLateKey(replaced, written, next)).toEqual(expected);
});
