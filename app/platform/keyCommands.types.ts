/** A key by its text, such as "f" or "ArrowUp", and the modifiers held with it. */
export type KeyPress = { input: string; command: boolean; alternate: boolean };

export type KeyCommand = KeyPress & {
  /** For the list of commands that some systems show. */
  title?: string;
};

export type KeyCommands = {
  /**
   * Hears these keys of a hardware keyboard until the answer is called. A press that `onPress` answers true for is taken
   * from everything else.
   */
  listen(commands: KeyCommand[], onPress: (press: KeyPress) => boolean): () => void;
};
