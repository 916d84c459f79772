import type { Written } from '../ComposerInput.types';

/** What each sign at the beginning of a word asks for. */
export const MENTIONS_TRACKING_TYPE_USERS = '@';
export const MENTIONS_TRACKING_TYPE_ROOMS = '#';
export const MENTIONS_TRACKING_TYPE_EMOJIS = ':';
export const MENTIONS_TRACKING_TYPE_COMMANDS = '/';

const SIGNS = [
  MENTIONS_TRACKING_TYPE_USERS,
  MENTIONS_TRACKING_TYPE_ROOMS,
  MENTIONS_TRACKING_TYPE_EMOJIS,
] as const;

export type TrackingType = (typeof SIGNS)[number] | typeof MENTIONS_TRACKING_TYPE_COMMANDS;

/** A sign with what is written behind it; `start` and `end` tell where in the text the two stand. */
export type Trigger = { type: TrackingType; keyword: string; start: number; end: number };

/** What the user is about to name. Servers find a name only behind a blank, so nothing else parts the words here. */
export function findTrigger({ text, cursor }: Written): Trigger | undefined {
  // A command is found by all that is written, wherever the cursor stands in it.
  if (text.startsWith(MENTIONS_TRACKING_TYPE_COMMANDS)) {
    return { type: MENTIONS_TRACKING_TYPE_COMMANDS, keyword: text.slice(1), start: 0, end: text.length };
  }
  const start = text.slice(0, cursor).lastIndexOf(' ') + 1;
  const type = SIGNS.find((sign) => start < cursor && text.startsWith(sign, start));
  return type && { type, keyword: text.slice(start + 1, cursor), start, end: cursor };
}

/** Puts what was chosen in the place of what was typed behind the sign. */
export function complete({ text }: Written, { start, end }: Trigger, chosen: string): Written {
  const before = `${text.slice(0, start + 1)}${chosen} `;
  return { text: before + text.slice(end), cursor: before.length };
}

/** A command with something behind it, for which the server may offer a choice. */
export function findParameters(text: string) {
  const [, command, params] = /^\/([a-zA-Z0-9._-]+) (.+)/.exec(text) ?? [];
  return command && params ? { command, params } : undefined;
}
