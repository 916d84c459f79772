/**
 * In milliseconds. Whoever makes a room, or gives some to a team, waits for it, and must get the form back from a server
 * that hangs.
 */
export const CREATION_LIMIT = 30_000;
