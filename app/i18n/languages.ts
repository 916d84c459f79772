import { chinese, type TextTable } from './tables/chinese';

type Language = {
  /** The language's name as the language list shows it, never translated. */
  readonly label: string;
  readonly value: string;
  /** Loads the table only when the language is first chosen. */
  readonly file: () => TextTable;
};

/** The selectable languages, in the order of the language list. */
export const LANGUAGES: readonly Language[] = [
  { label: 'English', value: 'en', file: () => chinese },
  { label: '简体中文', value: 'zh-CN', file: () => chinese },
  { label: '繁體中文', value: 'zh-TW', file: () => require('./tables/secondChinese').secondChinese },
];
