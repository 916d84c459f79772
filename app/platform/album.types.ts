/** The user's own pictures and videos. */
export type Album = {
  /** Adds a file of the app's. Rejects when the user or system refuses it. */
  save(uri: string, name: string): Promise<void>;
};
