/*
 * Filters samples down to those that the reader treats wrongly, so a failure names them.
 */
import { id } from './shapes';

test('an id is refused only where it can’t be stored, asked for or told from the app’s own', () => {
  const refused = [
    undefined,
    7,
    '',
    'a\0b',
    'a\ud800',
    '\udc00a',
    'load-more-a',
    'a'.repeat(1001),
    '文'.repeat(112),
  ];
  // At nine signs a character, 112 make 1008 and are refused, while 111 make 999.
  expect(refused.filter((value) => id(value) !== undefined)).toEqual([]);
  const taken = [
    '中文',
    '😀',
    `'"); --`,
    '__proto__',
    ' ',
    'e\u0301',
    'a load-more-',
    'a'.repeat(1000),
    '文'.repeat(111),
  ];
  expect(taken.filter((value) => id(value) !== value)).toEqual([]);
});
