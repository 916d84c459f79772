/** Only a browser has Escape; a phone's back key leads back through the screens by itself. */
export const useEscape = (_close: () => void) => {};
