export type SqliteValue = string | number | boolean | null;
export type SqliteRow = Record<string, SqliteValue>;

/** A statement and the sets of arguments it runs with, one after the other. */
export type SqliteStatement = [sql: string, argumentSets: SqliteValue[][]];

export type BatchOptions = {
  /** Leaves everything as it is when the file's `user_version` is another one by now. */
  onlyAtVersion?: number;
  /** Told to the other pages that have the file open, once the batch is stored. */
  notice?: unknown;
};

/** What is asked for runs in order, each request on its own. */
export type SqliteConnection = {
  /** The rows of a second statement, which is run after the first one, come last. */
  run(sql: string, args?: SqliteValue[], second?: string): Promise<SqliteRow[]>;
  /** Stores all of it or nothing; answers false when it kept off because of the version. */
  batch(statements: SqliteStatement[], options?: BatchOptions): Promise<boolean>;
};

export type SqliteDriver = {
  /**
   * Opens a file, or makes it. Names of small letters, digits, ".", "-" and "_" are safe everywhere.
   * Hears of what other pages stored in it; without a notice where only that they did is known.
   */
  open(name: string, onNotice?: (notice?: unknown) => void): Promise<SqliteConnection>;
  /** The names of all files there are. */
  list(): Promise<string[]>;
};
