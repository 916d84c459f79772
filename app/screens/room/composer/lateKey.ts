import { findChangedPart } from './changedPart';
import type { Written } from './ComposerInput.types';

/** What was typed to turn one text into the other, if that is all the difference. */
function findTyped(before: string, after: string): string | undefined {
  const { start, end, text } = findChangedPart(before, after);
  return start === end ? text : undefined;
}

/**
 * A phone's field refuses a text that is written into it before its last key is known, and keeps the old one with that key. Answers
 * the written text as it would be with the key, or nothing where the field took it.
 */
export function findLateKey(replaced: string, written: Written, next: string): Written | undefined {
  const late = findTyped(replaced, next);
  const inTime = findTyped(written.text, next);
  if (!late || (inTime && inTime.length <= late.length)) return undefined;
  const { text, cursor } = written;
  return { text: text.slice(0, cursor) + late + text.slice(cursor), cursor: cursor + late.length };
}
