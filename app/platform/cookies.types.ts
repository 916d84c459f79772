export type Cookies = {
  /** Removes all cookies within reach, those of pages shown in the app included. */
  clear(): Promise<void>;
  /** Whether that includes other services' cookies, so that they ask for a login again. */
  reachesOtherSites: boolean;
};
