/** In milliseconds. Whoever makes a room waits for it, and must get the form back from a server that hangs. */
export const CREATION_LIMIT = 30_000;
