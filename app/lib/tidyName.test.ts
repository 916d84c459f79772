/*
 * Compares whole names, so that lost words and leftover blanks both show.
 */
import { tidyName } from './tidyName';

// The lone joiner inside the last emoji is no run of two, so it stays.
test.each([
  ['many blanks', `管理员${' '.repeat(200)}`, '管理员'],
  ['wide ones and line breaks', '财务\u3000\u3000\n\n总监', '财务 总监'],
  ['signs without a width, and fillers', `a${'\u200b\u3164'.repeat(9)}b`, 'a b'],
  ['nothing but blanks', ' \u2800\u200b', ''],
  ['a name as it should be', 'Anna Maria 王 👩‍💻', 'Anna Maria 王 👩‍💻'],
])('a name keeps its words: %s', (_, name, tidy) => expect(tidyName(name)).toBe(tidy));
