/** Letters that are one to whoever searches, though they aren't merely two cases of each other. */
const ALIKE = ['iIıİ', 'σςΣ', 'ßẞ'];

/** Of a longer text its beginning is looked for: SQLite and regular expressions refuse a pattern of some thousand letters. */
const LONGEST = 1000;

/** Chinese and Japanese keyboards write plain letters and digits also as wide as a character: "Ａ１" is "A1". */
const WIDER = 0xff01 - 0x21;
const inEachWidth = (sign: string): string[] => {
  const narrow = sign.normalize('NFKC');
  return /^[a-z\d]$/i.test(narrow)
    ? [sign, narrow, String.fromCharCode(narrow.charCodeAt(0) + WIDER)]
    : [sign];
};

/** Whatever is no letter or digit becomes "_", which stands for any one character. */
export const sanitizeLikeString = (text: string | null | undefined): string | undefined =>
  text?.replace(/[^\p{L}\p{Nd}]/gu, '_');

function inEachForm(sign: string): string {
  const forms = inEachWidth(sign).flatMap((form) => [
    ...[form, form.toLowerCase(), form.toUpperCase()],
    ...(ALIKE.find((letters) => letters.includes(form)) ?? ''),
  ]);
  // "ŉ" has a capital of two letters.
  const single = [...new Set(forms)].filter((form) => [...form].length === 1);
  return single.length > 1 ? `[${single.join('')}]` : sign;
}

/**
 * What was typed as a pattern for GLOB, since LIKE knows the two cases of plain Latin letters only. Of the text itself it
 * holds nothing but letters and digits.
 */
export const toPattern = (text: string): string =>
  Array.from(sanitizeLikeString(text.normalize('NFC'))!)
    .slice(0, LONGEST)
    .map((sign) => (sign === '_' ? '?' : inEachForm(sign)))
    .join('');

/** Tells of texts whether they hold what was typed, as the searches in the database do. */
export function createSearch(typed: string): (text: string) => boolean {
  const pattern = new RegExp(toPattern(typed).replaceAll('?', '.'), 'su');
  return (text) => pattern.test(text);
}
