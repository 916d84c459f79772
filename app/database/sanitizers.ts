/** What every JSON field passes its values through: they are kept as they are. */
export const sanitizer = <T>(value: T): T => value;

/** Makes what the user typed safe within a LIKE pattern: whatever is no letter or digit matches any one character. */
export const sanitizeLikeString = (text: string | null | undefined): string | undefined =>
  text?.replace(/[^\p{L}\p{Nd}]/gu, '_');
