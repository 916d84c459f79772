export type Clipboard = {
  /** Answers whether it has taken the text. */
  write(text: string): Promise<boolean>;
  /** It may refuse what doesn't come within a press. */
  wantsPress: boolean;
};
