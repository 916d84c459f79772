import 'dayjs/locale/ar';
import 'dayjs/locale/de';
import 'dayjs/locale/es';
import 'dayjs/locale/fr';
import 'dayjs/locale/it';
import 'dayjs/locale/ja';
import 'dayjs/locale/nl';
import 'dayjs/locale/pt';
import 'dayjs/locale/pt-br';
import 'dayjs/locale/ru';
import 'dayjs/locale/tr';
import 'dayjs/locale/zh-cn';
import 'dayjs/locale/zh-tw';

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
