/** Some browsers end the composing before they tell the key that ended it; this code still marks such a key. */
const COMPOSING_KEY = 229;

/** Whether a key belongs to the input method, with which a word is being composed. */
export const isComposingKey = (event: KeyboardEvent) => event.isComposing || event.keyCode === COMPOSING_KEY;
