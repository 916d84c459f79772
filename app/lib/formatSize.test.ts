/*
 * Pins the rounding to three digits, whereby 999,999 bytes stay "1000 kB" instead of moving up to
 * MB.
 */
import { formatSize } from './formatSize';

it.each([
  [undefined, '0 B'],
  [0, '0 B'],
  [999, '999 B'],
  [1000, '1 kB'],
  [1234, '1.23 kB'],
  [999_999, '1000 kB'],
  [104_857_600, '105 MB'],
])('%p bytes are %s', (bytes, text) => expect(formatSize(bytes)).toBe(text));
