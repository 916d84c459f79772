import dayjs from 'dayjs';

import { layoutDirection } from '@/platform/layoutDirection';

import { findDeviceLanguage } from './deviceLanguage';
import { isRTL } from './isRTL';
import { LANGUAGES } from './languages';
import type { TextKey, TextTable } from './tables/chinese';
import { toDateLocale } from './toDateLocale';

export { isRTL, LANGUAGES };
export type { TextKey };

const DEFAULT_LANGUAGE = 'zh-CN';
/** The language whose table holds every key. */
const FALLBACK_LANGUAGE = 'en';

type TextValues = Readonly<Record<string, string | number | null | undefined>>;

const loadTable = (language: string): TextTable =>
  LANGUAGES.find(({ value }) => value === language)?.file() ?? {};

const findText = (language: string, key: string): string | undefined => {
  const table = i18n.translations[language];
  // Keys can come from a server, so names that every object inherits must not count as texts.
  return table && Object.hasOwn(table, key) ? table[key as TextKey] : undefined;
};

const fillPlaceholders = (text: string, values: TextValues): string =>
  text.replace(/\{\{(\w+)\}\}/g, (_, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? '') : '',
  );

/**
 * The text of a key in the current language, its "{{name}}" placeholders filled from `values`.
 * A key that is only known at run time, such as a server's error id, needs a `defaultValue`.
 */
function t(key: TextKey, values?: TextValues): string;
function t(key: string, values: TextValues & { defaultValue: string }): string;
function t(key: string, values: TextValues = {}): string {
  const text = findText(i18n.locale, key) ?? (i18n.fallbacks ? findText(FALLBACK_LANGUAGE, key) : undefined);
  return text === undefined ? String(values.defaultValue ?? key) : fillPlaceholders(text, values);
}

export const i18n = {
  locale: FALLBACK_LANGUAGE,
  translations: { [FALLBACK_LANGUAGE]: loadTable(FALLBACK_LANGUAGE) } as Readonly<Record<string, TextTable>>,
  fallbacks: false,
  /** The layout direction as it was at the last switch of language. */
  isRTL: layoutDirection.isRTL(),
  t,
};

/** Switches the interface language. An unknown tag leads to Simplified Chinese, a missing one changes nothing. */
export const setLanguage = (tag?: string | null): void => {
  if (!tag) return;
  const language =
    LANGUAGES.find(({ value }) => value.toLowerCase() === tag.toLowerCase())?.value ?? DEFAULT_LANGUAGE;
  if (language === i18n.locale) return;

  i18n.locale = language;
  i18n.translations = { ...i18n.translations, [language]: loadTable(language) };
  layoutDirection.set(isRTL(language));
  i18n.isRTL = layoutDirection.isRTL();
  dayjs.locale(toDateLocale(language));
};

setLanguage(findDeviceLanguage(LANGUAGES.map(({ value }) => value)) ?? DEFAULT_LANGUAGE);
i18n.fallbacks = true;

export default i18n;
