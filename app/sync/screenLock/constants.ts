/** Digits. */
export const PASSCODE_LENGTH = 6;
/** So many wrong entries in a row, and nobody may try for a while. */
export const MAX_ATTEMPTS = 6;
/** That while, in milliseconds. */
export const TIME_TO_LOCK = 30_000;
/** Seconds away after which the lock shows, where nobody has set another time. */
export const DEFAULT_AUTO_LOCK = 1800;
