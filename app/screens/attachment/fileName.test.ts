/*
 * Checks how attachment titles are shown and turned into file names.
 */
import { decodeTitle, savedName } from './fileName';

// A title that can't be decoded stays as it is.
it.each([
  ['%E5%B1%B1.png', '山.png'],
  ['100%.png', '100%.png'],
  ['%E5%B1%B1%E2%80%AEgnp.exe', '山gnp.exe'],
  [undefined, ''],
])('shows the title %s as %s', (title, expected) => {
  expect(decodeTitle(title)).toBe(expected);
});

// An ending that fits stays; `otherwise` serves only for types without a known one.
it.each([
  ['山.png', 'image/png', 'jpg', '山.png'],
  ['a.jpeg', 'image/jpeg', 'jpg', 'a.jpeg'],
  ['clip', 'video/quicktime', 'mp4', 'clip.mov'],
  ['clip', 'strange', 'mp4', 'clip.mp4'],
  ['../../etc/x', undefined, 'jpg', '.._.._etc_x.jpg'],
  ['', 'image/webp', 'jpg', 'Halvora.webp'],
] as const)('saves "%s" of type %s as a %s or better: %s', (title, type, otherwise, expected) => {
  expect(savedName(title, type, otherwise)).toBe(expected);
});
