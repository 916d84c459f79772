/** A tablet's back key leads back through the screens of a sheet; only a browser has Escape. */
export const useEscape = (_close: () => void) => {};
