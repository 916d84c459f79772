/** Where a file is looked at that the app itself doesn't show. */
export type FileViewer = {
  /**
   * Hands over a file that `mediaCache` is about to have, without the address that this came from. Called while the press is
   * handled, since browsers open no window later. Nothing is shown where no path comes.
   */
  show(loading: Promise<string | undefined>, file: ViewedFile): Promise<void>;
};

export type ViewedFile = {
  name: string;
  /** What a window says that has to wait for the file. */
  waiting: string;
  /** The app tried to show it in vain. The system's own viewer may know no better. */
  hasTried?: boolean;
};
