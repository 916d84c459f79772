/** Where a file is looked at that the app itself doesn't show. */
export type FileViewer = {
  /**
   * Hands it a file of `mediaCache`, without the address that this came from. What the app `hasTried` to show in vain, the
   * system's own viewer may know no better.
   */
  show(path: string, name: string, hasTried?: boolean): Promise<void>;
};
