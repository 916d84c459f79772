/** What others sent and was played or looked at: each address is downloaded once. */
export type MediaCache = {
  /**
   * The path of a complete file, or of one that only the browser itself can read, for `files.uri`. Rejects when the server
   * refuses it or it breaks off. `from` is where it is loaded from when that holds a login, which must not be kept.
   */
  download(address: string, headers: Record<string, string>, options?: { from?: string }): Promise<string>;
  /** The path when the file is there already. */
  find(address: string): Promise<string | undefined>;
  /** Also what is just being downloaded. */
  remove(address: string): Promise<void>;
  clear(): Promise<void>;
};
