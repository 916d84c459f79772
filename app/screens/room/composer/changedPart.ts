const isHalf = (text: string, at: number) => text.charCodeAt(at) >> 10 === 0xdc00 >> 10;

/** Where two texts differ, as the part of the first that gives way to some text. No character is cut in two. */
export function findChangedPart(before: string, after: string) {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start++;
  if (start && (isHalf(before, start) || isHalf(after, start))) start--;
  let rest = 0;
  while (rest < shorter - start && before.at(-1 - rest) === after.at(-1 - rest)) rest++;
  if (rest && isHalf(before, before.length - rest)) rest--;
  return { start, end: before.length - rest, text: after.slice(start, after.length - rest) };
}
