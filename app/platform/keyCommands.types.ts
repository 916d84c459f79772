/** A key by its text, such as "f" or "ArrowUp", and the modifiers held with it. */
export type KeyPress = { input: string; command: boolean; alternate: boolean };

export type KeyCommand = KeyPress & {
  /** For the list of commands that some systems show. */
  title?: string;
};

export type KeyCommands = {
  /** Hears these keys of a hardware keyboard, and takes them from everything else, until the answer is called. */
  listen(commands: KeyCommand[], onPress: (press: KeyPress) => void): () => void;
};
