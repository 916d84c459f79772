export type UncaughtErrors = {
  /** Hears of every error and promise rejection that nobody caught. The system's own handling goes on. */
  listen(listener: (error: unknown) => void): void;
};
