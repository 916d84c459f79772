/**
 * Whether an update has taken the place of the running app's files. Those that it hasn't fetched yet are gone then, and only a
 * new start helps. Without an answer from their server nobody knows, and it is none.
 */
export type AreReplaced = () => Promise<boolean>;
