/** With the signs that show as a blank, or not at all. On their own some of them hold letters or emojis together. */
const GAP = /(?:\s|[\u00ad\u034f\u115f\u1160\u180e\u200b-\u200d\u2060-\u2064\u2800\u3164\uffa0]){2,}/g;

/** A name that others chose, without the blanks that would push away what stands beside it. */
export const tidyName = (name: string): string => name.replace(GAP, ' ').trim();
