import type { ComponentType } from 'react';

export type WebPageProps = {
  url: string;
  /** What to run in a page that has loaded, by the page's address. */
  scriptFor: (address: string) => string | undefined;
  onFailure: () => void;
};

/** A web page within a screen. Null where pages open in a tab of their own. */
export type WebPage = ComponentType<WebPageProps> | null;
