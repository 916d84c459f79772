import type { ComponentType } from 'react';

/** Sends a text to the page, as long as the page belongs to the web application. */
export type Post = (text: string) => void;

export type WebAppProps = {
  /** A page of the web application. Only pages of the same origin are heard and spoken to. */
  url: string;
  /** Names the page to a screen reader. */
  title: string;
  /** Whether the system's "back" leads back through the pages, where a browser doesn't see to that by itself. */
  takesBack: boolean;
  /** Also after each page that the first one leads to. */
  onLoad: (post: Post) => void;
  onMessage: (text: string, post: Post) => void;
  onFailure: () => void;
};

/** The operator's web application, which exchanges messages with the app. */
export type WebApp = ComponentType<WebAppProps>;
