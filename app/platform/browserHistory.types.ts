export type AppSteps = {
  /** How many screens "back" can lead through before it leaves the app. */
  count(): number;
  goBack(): void;
};

export type BrowserHistory = {
  /** Ties the browser's back button to the app's own steps, for good. Answers what to call when these have changed. */
  follow(steps: AppSteps): () => void;
};
