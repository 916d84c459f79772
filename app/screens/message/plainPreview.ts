/** More than any preview has room for. */
const LONGEST = 500;

/** What a preview does without, in the order it goes. */
const MARKS: [RegExp, string][] = [
  // The server's own way to write a link.
  [/<(https?:\/\/[^|]+)\|(.+?)>/g, '[$2]($1)'],
  // A reply begins with a link without words to what it quotes.
  [/^\[\s*\]\([^)]*\)\s/, ''],
  [/\s+/g, ' '],
  [/^ | $/g, ''],
  [/^(#{1,6}|>|[-*+]|\d+\.) /, ''],
  [/!?\[([^\]]*)\]\([^)]*\)/g, '$1'],
  [/<\/?[a-z][^>]*>/gi, ''],
  [/(`+)(.+?)\1/g, '$2'],
  [/~~/g, ''],
  [/(\*{1,3})(\S(?:.*?\S)?)\1/g, '$2'],
  // Inside a word, as in a file's name, it is no mark.
  [/(^|[^\p{L}\p{N}_])(_{1,3})([^\s_](?:.*?\S)?)\2(?![\p{L}\p{N}_])/gu, '$1$3'],
];

/** A message as one run of plain text, for lists and headers. */
export const plainPreview = (text: string): string =>
  MARKS.reduce((plain, [mark, words]) => plain.replace(mark, words), text.slice(0, LONGEST));
