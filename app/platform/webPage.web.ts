import type { WebPage as Contract } from './webPage.types';

/** Other servers' pages refuse to be framed, and a frame would keep no login. */
export const WebPage = null as Contract;
