// Always there, like the Chinese table; the other tables bring their language's dates with them.
import 'dayjs/locale/zh-cn';

/** What the date library doesn't simply call by the language's tag. */
const OTHER_NAMES = new Map([
  ['es-ES', 'es'],
  ['pt-PT', 'pt'],
]);

/** The date library's name for an interface language. */
export const toDateLocale = (language: string) => OTHER_NAMES.get(language) ?? language.toLowerCase();
