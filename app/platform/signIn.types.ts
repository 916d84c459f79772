import type { ComponentType } from 'react';

export type SignInPageProps = {
  url: string;
  /** Runs in every page, ahead of its own scripts. */
  script?: string;
  /** Hears each address that the pages come to, and the one of a page that posts something. */
  onAddress(address: string): void;
  onLoading(isLoading: boolean): void;
  onFailure(): void;
};

/** Windows beside the app's own. Each answers whether it opened: browsers allow it only while handling a press. */
type SignInWindows = {
  /** Hears the secret that comes with the token to the app's callback address. */
  openForAnswer(url: string, credentialToken: string, onAnswer: (credentialSecret: string) => void): boolean;
  /** Hears when the user is back. */
  openUntilClosed(url: string, onClosed: () => void): boolean;
  /** Hears what a page of this very address's origin posts to the app. */
  openForMessages(url: string, onMessage: (data: unknown) => void): boolean;
  /** Closes the window that is heard. */
  close(): void;
};

/** How the user signs in on web pages: within a screen on phones, in windows of their own in a browser. */
export type SignIn = {
  /** Where a chat server hands an answer over that doesn't end on a page of its own. */
  callback: string;
  /** Null in a browser, which keeps other servers' pages out of the app's. */
  Page: ComponentType<SignInPageProps> | null;
  /** Null on phones. */
  windows: SignInWindows | null;
};
