/** In a browser a virtualised list hands what it doesn't know on to the page, which knows none of this either. */
export const listPersistTaps = {};
