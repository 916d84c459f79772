import type { TextKey } from '../chinese';

export type Texts = Partial<Record<TextKey, string>>;

/** The names of the values that a text takes. */
export type Placeholders = Partial<Record<TextKey, string[]>>;

/** What is settled about a language's table, for its test. */
export type Settled = {
  /** Shared keys that the language answers in Chinese. */
  lacks: TextKey[];
  /** Line breaks with the blanks before them, in the order of the text; all other shared texts are one line. */
  breaks: Texts;
  /** Texts that are settled to the letter. */
  exact: Texts;
  /** Where the language names other values than the Chinese text. */
  placeholders?: Placeholders;
};

export const CONTACT_BELOW: Texts = {
  Invalid_server_version: '\n\n',
  Not_ZN_Server: '\n',
  Websocket_disabled: '\n',
};
