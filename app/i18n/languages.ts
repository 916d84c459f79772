/*
 * Ties each language a user can pick to the code that yields its text table. English and
 * Simplified Chinese hand back the bundled Chinese table at once, while the others import theirs
 * on demand and return a promise. The language switch calls `file` when it holds no table for the
 * tag yet, and waits only if a promise comes back.
 */
import { chinese, type TextTable } from './tables/chinese';

type Language = {
  /** The language's name as the language list shows it, never translated. */
  readonly label: string;
  /**
   * The tag that becomes `i18n.locale` and the key of the loaded table. `setLanguage` matches it
   * in any letter case, but `isRTL` and `toDateLocale` compare it exactly: 'es-ES' finds the dates
   * 'es', whereas 'es-es' would stay 'es-es'.
   */
  readonly value: string;
  /** The table and its language's dates, fetched when the language is first chosen. */
  readonly file: () => TextTable | Promise<TextTable>;
};

/** The selectable languages, in the order of the language list. */
export const LANGUAGES: readonly Language[] = [
  { label: 'English', value: 'en', file: () => chinese },
  { label: '简体中文', value: 'zh-CN', file: () => chinese },
  {
    label: '繁體中文',
    value: 'zh-TW',
    file: async () => (await import('./tables/secondChinese')).secondChinese,
  },
  { label: 'Deutsch', value: 'de', file: async () => (await import('./tables/german')).german },
  {
    label: 'Español (ES)',
    value: 'es-ES',
    file: async () => (await import('./tables/spanish')).spanish,
  },
  { label: 'Français', value: 'fr', file: async () => (await import('./tables/french')).french },
  {
    label: 'Português (BR)',
    value: 'pt-BR',
    file: async () => (await import('./tables/portugueseBrazil')).portugueseBrazil,
  },
  {
    label: 'Português (PT)',
    value: 'pt-PT',
    file: async () => (await import('./tables/portuguesePortugal')).portuguesePortugal,
  },
  { label: 'Russian', value: 'ru', file: async () => (await import('./tables/russian')).russian },
  { label: 'Nederlands', value: 'nl', file: async () => (await import('./tables/dutch')).dutch },
  { label: 'Italiano', value: 'it', file: async () => (await import('./tables/italian')).italian },
  { label: '日本語', value: 'ja', file: async () => (await import('./tables/japanese')).japanese },
  { label: 'العربية', value: 'ar', file: async () => (await import('./tables/arabic')).arabic },
  { label: 'Türkçe', value: 'tr', file: async () => (await import('./tables/turkish')).turkish },
];
