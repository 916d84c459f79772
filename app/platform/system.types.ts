export type Subscription = { remove(): void };

export type System = {
  /** Leaves the app, where the system lets an app do so. Browsers close only pages that a script opened. */
  exitApp(): void;
  /**
   * Loads the app anew from its start. The link that once opened it has done its work then, unless no screen was there
   * yet: `keepsLink` has it followed again.
   */
  restartApp(options?: { keepsLink: boolean }): void;
  lockToPortrait(): void;
  hideSplash(): void;
  /**
   * The handler answers true when it has dealt with the press; the latest handler is asked first. A browser
   * asks it also for Escape.
   * To be set only while there is something to close: a browser counts the handlers as steps that can be taken back.
   */
  onBackPress(handler: (key: 'back' | 'escape') => boolean): Subscription;
  /** For a screen over others: "back" leads out of it without help, but a browser's Escape doesn't. */
  onEscape(close: () => void): Subscription;
  /** Colours of the window outside the app's own drawing. */
  setWindowColors(colors: {
    background: string;
    navigationBar: string;
    lightBar: boolean;
    /** What the user chose: the system's own scheme, or one in its place. */
    scheme: 'automatic' | 'light' | 'dark';
  }): void;
  /** Browsers choose letter shapes, voice and offers to translate by the language of the page. */
  setPageLanguage(tag: string): void;
};
