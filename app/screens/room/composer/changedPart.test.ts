import { findChangedPart } from './changedPart';

it.each([
  ['你好 @bo', '你好 @bob ', { start: 6, end: 6, text: 'b ' }],
  ['aa', 'aaa', { start: 2, end: 2, text: 'a' }],
  ['sent', '', { start: 0, end: 4, text: '' }],
  // Both emojis begin with the same half, and the next two end with one.
  ['好😀', '好😁', { start: 1, end: 3, text: '😁' }],
  ['\u{1f600}', '\u{1fa00}', { start: 0, end: 2, text: '\u{1fa00}' }],
])('%j becomes %j', (before, after, part) => {
  expect(findChangedPart(before, after)).toEqual(part);
  expect(before.slice(0, part.start) + part.text + before.slice(part.end)).toBe(after);
});
