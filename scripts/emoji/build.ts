// Reduces the full emoji data to what the app needs: each emoji with its short names, by category.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';

import emojis from 'emojibase-data/en/data.json';
import shortNames from 'emojibase-data/en/shortcodes/joypixels.json';

const TABLE = join(__dirname, '../../app/screens/message/emoji/table.ts');

/** The data's groups, by number, under the names of ours. The parts that emojis are put together from have none. */
const CATEGORIES: Record<number, string> = {
  0: 'people',
  1: 'people',
  3: 'nature',
  4: 'food',
  5: 'travel',
  6: 'activity',
  7: 'objects',
  8: 'symbols',
  9: 'flags',
};

const names = new Map<string, string | string[]>(Object.entries(shortNames));
const lines = new Map<string, string[]>();

for (const { hexcode, emoji, group, type } of [...emojis].sort((a, b) => (a.order ?? 0) - (b.order ?? 0))) {
  const category = CATEGORIES[group ?? -1];
  const own = names.get(hexcode);
  if (!category || !own) continue;
  // A single character that is a picture anyway needs no selector that says so.
  const isSingle = type === 1 && !hexcode.includes('-');
  const character = isSingle ? String.fromCodePoint(parseInt(hexcode, 16)) : emoji;
  const line = [character, ...[own].flat()].join(' ');
  lines.set(category, [...(lines.get(category) ?? []), line]);
}

const parts = [...lines].map(([category, own]) => `  ${category}: \`\n${own.join('\n')}\`,\n`);

writeFileSync(
  TABLE,
  `// Written by \`npm run build:emoji\`. An emoji a line, with its short names; the first is the one to show.\n` +
    `export const table = {\n${parts.join('')}};\n`,
);
