import type { BrowserHistory } from './browserHistory.types';

/** A phone has no browser around the app. */
export const browserHistory: BrowserHistory = { follow: () => () => {} };
