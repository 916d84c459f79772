/** Letters that are one to whoever searches, though they aren't merely two cases of each other. */
const ALIKE = ['iIıİ', 'σςΣ', 'ßẞ'];

/** Whatever is no letter or digit becomes "_", which stands for any one character. */
export const sanitizeLikeString = (text: string | null | undefined): string | undefined =>
  text?.replace(/[^\p{L}\p{Nd}]/gu, '_');

function inEachCase(letter: string): string {
  const forms = [letter, letter.toLowerCase(), letter.toUpperCase()];
  const alike = ALIKE.find((letters) => letters.includes(letter)) ?? '';
  // "ŉ" has a capital of two letters.
  const single = [...new Set([...forms, ...alike])].filter((form) => [...form].length === 1);
  return single.length > 1 ? `[${single.join('')}]` : letter;
}

/**
 * What was typed as a pattern for GLOB, since LIKE knows the two cases of plain Latin letters only. Of the text itself it
 * holds nothing but letters and digits.
 */
export const toPattern = (text: string): string =>
  Array.from(sanitizeLikeString(text.normalize('NFC'))!, (sign) =>
    sign === '_' ? '?' : inEachCase(sign),
  ).join('');

/** Tells of texts whether they hold what was typed, as the searches in the database do. */
export function createSearch(typed: string): (text: string) => boolean {
  const pattern = new RegExp(toPattern(typed).replaceAll('?', '.'), 'su');
  return (text) => pattern.test(text);
}
