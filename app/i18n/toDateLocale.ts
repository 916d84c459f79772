// Always there, like the Chinese table; the other tables bring their language's dates with them.
import 'dayjs/locale/zh-cn';

const DATE_LOCALES = new Map([
  ['en', 'en'],
  ['ru', 'ru'],
  ['pt-BR', 'pt-br'],
  ['zh-CN', 'zh-cn'],
  ['fr', 'fr'],
  ['de', 'de'],
  ['pt-PT', 'pt'],
  ['it', 'it'],
  ['ja', 'ja'],
  ['nl', 'nl'],
  ['es-ES', 'es'],
  ['zh-TW', 'zh-tw'],
  ['ar', 'ar'],
  ['tr', 'tr'],
]);

/** The date library's name for an interface language. */
export const toDateLocale = (language: string): string | undefined => DATE_LOCALES.get(language);
