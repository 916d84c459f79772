/*
 * Runs one table of type strings through both functions: the strict one, which answers nothing for
 * what may not stand as a page, and the one that always has a type to hand out. Many rows hide a
 * second type behind a harmless beginning.
 */
import { handedOutType, harmlessType } from './harmlessType';

test.each([
  ['application/pdf', 'application/pdf'],
  [' Image/PNG ', 'image/png'],
  ['video/mp4; codecs="avc1.42E01E, mp4a.40.2"', 'video/mp4'],
  ['text/plain; charset=UTF-8', 'text/plain;charset=utf-8'],
  ['text/plain;charset=utf-8, text/html', 'text/plain'],
  ['application/pdf, text/html', undefined],
  ['audio/mpeg,text/html', undefined],
  ['application/pdf text/html', undefined],
  ['text/plain/html', undefined],
  ['text/html;charset=utf-8', undefined],
  [' TEXT/HTML', undefined],
  ['application/xhtml+xml', undefined],
  ['text/xml', undefined],
  ['video/x+xml', undefined],
  ['image/svg+xml', undefined],
  ['text/javascript', undefined],
  ['*/*', undefined],
  ['', undefined],
])('a file that is called "%s" may stand as a page of the type %s', (type, shown) => {
  expect(harmlessType(type)).toBe(shown);
  // Only pictures are told more of.
  const isDrawing = type === 'image/svg+xml';
  // Where `shown` is undefined, only the drawing keeps its type, and the rest fall back to the
  // unknown one.
  expect(handedOutType(type)).toBe(isDrawing ? type : (shown ?? 'application/octet-stream'));
});
