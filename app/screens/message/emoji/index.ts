import { table } from './table';

export const SHORT_NAME = /:([\p{L}\p{N}_+.-]{1,40}):/gu;

/** Above these, the character for a light skin follows in five steps to that for a dark one. */
const BEFORE_FIRST_TONE = 0x1f3fa;

export type EmojiCategoryName = keyof typeof table;

const readLines = (category: string) =>
  category
    .trim()
    .split('\n')
    .map((line) => line.split(' '));

let characters: Map<string, string> | undefined;

/** Read when the first name is looked up: not while the app starts. */
function readTable() {
  const found = new Map<string, string>();
  for (const category of Object.values(table)) {
    for (const [character = '', ...names] of readLines(category)) {
      for (const name of names) found.set(name, character);
    }
  }
  return found;
}

/** The short names of a category's emojis, one for each, in the order to show them. */
export const listEmojis = (category: EmojiCategoryName) =>
  readLines(table[category]).map(([, name = '']) => name);

/** The emoji of a short name (without its colons), such as "thumbsup" or "thumbsup_tone3". */
export function findEmoji(name: string): string | undefined {
  characters ??= readTable();
  const plain = characters.get(name);
  if (plain) return plain;
  const [, base, tone] = /^(.+)_tone([1-5])$/.exec(name) ?? [];
  const [person, ...rest] = characters.get(base ?? '') ?? '';
  if (!person) return undefined;
  // The colour takes the place of the selector that asks for a picture.
  const others = rest[0] === '\ufe0f' ? rest.slice(1) : rest;
  return [person, String.fromCodePoint(BEFORE_FIRST_TONE + Number(tone)), ...others].join('');
}

/** Short names that hold the text, no two of one emoji; those that begin with it come first, and short ones of them. */
export function searchEmojis(part: string, count: number): string[] {
  characters ??= readTable();
  const rank = (name: string) => (name.startsWith(part) ? 0 : 100) + name.length;
  const found = new Map<string, string>();
  const names = [...characters.keys()].filter((name) => name.includes(part));
  if (part) names.sort((a, b) => rank(a) - rank(b));
  for (const name of names) {
    const character = characters.get(name)!;
    if (!found.has(character)) found.set(character, name);
    if (found.size === count) break;
  }
  return [...found.values()];
}
