import type { ComponentType, Ref } from 'react';

/** A text and the place in it where the next key will write. */
export type Written = { text: string; cursor: number };

/**
 * The field holds its text itself, and nothing writes into it while the user types: an input method that is composing
 * Chinese loses its place otherwise.
 */
export type ComposerInputHandle = {
  read(): string;
  readWritten(): Written;
  /** Replaces the text and, if told, moves the cursor; waits while an input method is composing. */
  change(update: (text: string, cursor: number) => string | Written): void;
  focus(): void;
  blur(): void;
  isFocused(): boolean;
};

export type ComposerInputProps = {
  ref: Ref<ComposerInputHandle>;
  /** Tells every change, also of a text that was written into the field and not typed. */
  onChangeText: (text: string, isTyped: boolean) => void;
  /** Takes a key that means something else than text, if it answers true. Not told while an input method composes. */
  onKey?: (key: string) => boolean;
  /** The user turns to the text, to type or to move the cursor. */
  onTurnTo?: () => void;
  /** The key that sends was pressed. */
  onSend: () => void;
  testID: string;
};

export type ComposerInputComponent = ComponentType<ComposerInputProps>;
