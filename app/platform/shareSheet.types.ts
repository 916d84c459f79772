export type ShareSheet = {
  /**
   * Lets the user hand a text to another app. Answers false where the system has no way to; that the user closed the sheet
   * is no failure.
   */
  share(text: string): Promise<boolean>;
};
