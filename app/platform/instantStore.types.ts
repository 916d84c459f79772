/** Keeps a text from the very moment of the call. Never fails: without room for it nothing is kept. */
export type InstantStore = {
  set(key: string, value: string): void;
  remove(key: string): void;
  /** All that is kept under keys with this beginning. */
  find(prefix: string): { key: string; value: string }[];
  /** Hears when another page keeps something under a key with this beginning. Answers how to stop. */
  follow(prefix: string, onKept: () => void): () => void;
};
