import type { Subscription } from './system.types';

export type Links = {
  /** Hands an address to the system. Rejects for schemes that could run code and when nothing opens it. */
  open(url: string): Promise<void>;
  /** Whether `open` would find an app for the address. */
  canOpen(url: string): Promise<boolean>;
  /** Opens a web page inside the app. Browsers have a tab for each. */
  openInApp?(url: string, colors: { toolbar: string; controls: string }): Promise<void>;
  /** What the user opened the app by, or its screens while it runs. A link is answered once. */
  getLaunchLink(): Promise<string | null>;
  onLink(listener: (url: string) => void): Subscription;
};
