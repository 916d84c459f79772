/** What the pages of one browser tell each other of their user. A phone has one page, and this does nothing there. */
export type OtherPages = {
  /** The user is here from now on, with what has this name in front. Answers how to say that they have left it. */
  enter(name: string): () => void;
  /** When a page last said that the user was there; 0 when none has. */
  lastSeen(name: string): number;
};
