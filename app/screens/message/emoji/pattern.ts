const PICTURE = String.raw`\p{Extended_Pictographic}(?:\ufe0f|\p{Emoji_Modifier})?`;

/** The source of a regular expression for one emoji as it is seen, of however many characters. Needs the flag "u". */
export const EMOJI = String.raw`(?:\p{Regional_Indicator}{2}|[\d#*]\ufe0f?\u20e3|${PICTURE}(?:\u200d${PICTURE})*[\u{e0020}-\u{e007f}]*)`;
