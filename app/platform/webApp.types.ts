import type { ComponentType } from 'react';

/** Sends a text to the page, as long as the page belongs to the web application. */
export type Post = (text: string) => void;

export type WebAppProps = {
  /** A page of the web application. Only pages of the same origin are heard and spoken to. */
  url: string;
  /** Names the page to a screen reader. */
  title: string;
  /** What Android says as it stores a file, or may not. */
  storing: { begun: string; denied: string };
  /**
   * Whether the user has the page before them. Only then does the system's "back" lead back through its pages, and only
   * then may it open anything beside itself, where a browser doesn't see to both.
   */
  isInFront: () => boolean;
  /**
   * After each page that has come, also those that the first one leads to. `isOwn` is false where an error or another
   * site's page may have taken the place of the application's: if it has not, it shows when the page speaks.
   */
  onLoad: (post: Post | undefined, isOwn: boolean) => void;
  onMessage: (text: string, post: Post) => void;
  /** The page hands over a file, which an iPhone stores from its browser only. */
  onFile: (url: string) => void;
  onFailure: () => void;
};

/** The operator's web application, which exchanges messages with the app. */
export type WebApp = ComponentType<WebAppProps>;
