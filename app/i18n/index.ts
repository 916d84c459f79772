import dayjs from 'dayjs';
import { useSyncExternalStore } from 'react';

import { logError } from '@/lib/log';
import { layoutDirection } from '@/platform/layoutDirection';

import { findDeviceLanguage } from './deviceLanguage';
import { isRTL } from './isRTL';
import { LANGUAGES } from './languages';
import { chinese, type TextKey, type TextTable } from './tables/chinese';
import { toDateLocale } from './toDateLocale';

export { isRTL, LANGUAGES };
export type { TextKey };

const DEFAULT_LANGUAGE = LANGUAGES.find(({ value }) => value === 'zh-CN')!;
/** The language whose table holds every key. */
const FALLBACK_LANGUAGE = 'en';

type TextValues = Readonly<Record<string, string | number | null | undefined>>;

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
  translations: { [FALLBACK_LANGUAGE]: chinese } as Readonly<Record<string, TextTable>>,
  fallbacks: false,
  /** The layout direction as it was at the last switch of language. */
  isRTL: layoutDirection.isRTL(),
  t,
};

/** Whether the screens speak Chinese: the table behind "English" does too. */
export const speaksChinese = () => /^(en|zh)/.test(i18n.locale);

const followers = new Set<() => void>();

const follow = (follower: () => void) => {
  followers.add(follower);
  return () => followers.delete(follower);
};

/** The current language. Texts are read while drawing, so whoever shows some has to draw anew with it. */
export const useLanguage = () => useSyncExternalStore(follow, () => i18n.locale);

let chosen = i18n.locale;
let latestSwitch: Promise<unknown> = Promise.resolve();

/** How long a start waits for its words: on a slow network the app had better show in Chinese than not at all. */
const PATIENCE = 2000;

/** The end of the switch that is under way: whether its words have come. */
export const languageSettled = () =>
  new Promise<boolean>((resolve) => {
    const late = setTimeout(resolve, PATIENCE, false);
    const settle = (hasWords: boolean) => {
      clearTimeout(late);
      resolve(hasWords);
    };
    latestSwitch.then(
      () => settle(true),
      () => settle(false),
    );
  });

const switchTo = async (tag: string): Promise<void> => {
  const { value: language, file } =
    LANGUAGES.find(({ value }) => value.toLowerCase() === tag.toLowerCase()) ?? DEFAULT_LANGUAGE;
  chosen = language;
  if (language === i18n.locale) return;

  const source = i18n.translations[language] ?? file();
  const table = source instanceof Promise ? await source : source;
  if (chosen !== language || language === i18n.locale) return;

  i18n.locale = language;
  i18n.translations = { ...i18n.translations, [language]: table };
  layoutDirection.set(isRTL(language));
  i18n.isRTL = layoutDirection.isRTL();
  dayjs.locale(toDateLocale(language));
  followers.forEach((follower) => follower());
};

/**
 * Switches the interface language. An unknown tag leads to Simplified Chinese, a missing one changes nothing.
 * A language whose table is loaded applies at once. Else everything stays as it is until the table is there, and
 * also when it can't be fetched, which rejects.
 */
export const setLanguage = async (tag?: string | null): Promise<void> => {
  if (tag) await (latestSwitch = switchTo(tag));
};

/** For whoever has chosen none. */
export const deviceLanguage =
  findDeviceLanguage(LANGUAGES.map(({ value }) => value)) ?? DEFAULT_LANGUAGE.value;
layoutDirection.begin(isRTL(deviceLanguage));
setLanguage(deviceLanguage).catch(logError);
i18n.fallbacks = true;

export default i18n;
