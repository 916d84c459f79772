import { parseWords, QUOTED } from './markdown/parse';

/** More than any preview has room for. */
export const LONGEST_PREVIEW = 500;

/** On one line, they are marks only where it begins. The numbers of a list stay, as those of its further lines do. */
const LINE_MARK = /^(#{1,6}|>|[-*+]) /;
const TAG = /<\/?[a-z][a-z\d-]*(\s[^>]*)?\/?>/gi;

/** A message as one run of plain text, for lists and headers. Whoever is named in it stands there as `nameOf` answers. */
export function plainPreview(text: string, nameOf?: (written: string) => string): string {
  const line = text.slice(0, LONGEST_PREVIEW).replace(QUOTED, '').trim().replace(/\s+/g, ' ');
  return parseWords(line.replace(LINE_MARK, '').replace(TAG, ''), nameOf);
}
