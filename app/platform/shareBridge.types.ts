import type { KeptFile } from './files.types';

export type SharedItems = {
  texts: string[];
  files: KeptFile[];
  /** Names of the files that could not be read. */
  unreadable: string[];
  /** The user doesn't let the app read them. */
  isRefused?: boolean;
};

/** What the system starts the share window with; a browser keeps the items elsewhere. */
export type GivenItems = { items?: { type: 'text' | 'media'; value: string; name?: string }[] };

/** The way between the share window and the app that opened it. */
export type ShareBridge = {
  /** Takes what that app has handed over; nothing when it was taken before. */
  receive(given: GivenItems): Promise<SharedItems | undefined>;
  /** The items are being sent: a window that begins anew must not offer them again. */
  release(): void;
  /** Removes what was handed over and not sent: whoever comes next must not find it. */
  forget(): Promise<void>;
  /** The same for what a window has left behind that was closed without a word, a day ago. */
  forgetOld(): Promise<void>;
  /** The paths of files that were handed over, and that an open or coming window will show. */
  findFiles(): Promise<string[]>;
  /** Closes the window. */
  close(): void;
  /** The window has gone, also where the system has closed it. */
  end(): void;
};
