import type { TextKey } from '../chinese';

/** The names of the values that a text takes. */
export type Placeholders = Partial<Record<TextKey, string[]>>;

/** What is settled about a language's table, for its test. */
export type Settled = {
  /** Shared keys that the language may answer in Chinese: a translator can add them at any time. */
  lacks: TextKey[];
  /** Where the language names other values than the Chinese text. */
  placeholders?: Placeholders;
};
