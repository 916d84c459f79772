import { EMOJI } from '@/screens/message/emoji/pattern';

import type { Written } from '../ComposerInput.types';

/** A letter counts with the marks on it. */
const LAST_SIGN = new RegExp(String.raw`(?:${EMOJI}|\P{M}\p{M}*|\p{M}+)$`, 'u');
const LAST_NAME = /:([^\s:]+):$/;

const replaceBefore = ({ text, cursor }: Written, from: number, put: string): Written => ({
  text: text.slice(0, from) + put + text.slice(cursor),
  cursor: from + put.length,
});

export const insert = (written: Written, put: string) => replaceBefore(written, written.cursor, put);

/** Takes away what is seen as one sign before the cursor, also an emoji written as its name. */
export function deleteLast(written: Written, isEmoji: (name: string) => boolean): Written {
  const before = written.text.slice(0, written.cursor);
  const [name, bare] = LAST_NAME.exec(before) ?? [];
  const [last = ''] = bare && isEmoji(bare) ? [name] : (LAST_SIGN.exec(before) ?? []);
  return replaceBefore(written, before.length - last.length, '');
}
