import { readFileSync } from 'node:fs';

import { LANGUAGES } from '@/i18n/languages';
import { expo } from '../../../app.json';

/** Phones name the same language in other ways, such as "zh-Hans" for "zh-CN". */
const fullTag = (tag: string) => new Intl.Locale(tag).maximize().toString();

it('tells in every language of the app what a permission is for', () => {
  expect(Object.keys(expo.locales).map(fullTag)).toEqual(LANGUAGES.map(({ value }) => fullTag(value)));
  const texts = Object.values(expo.locales).map((file) => JSON.parse(readFileSync(file, 'utf8')).ios);
  for (const text of texts) expect(Object.keys(text)).toEqual(Object.keys(texts[0]));
});
