import type { ComponentType, Ref } from 'react';

/**
 * The field holds its text itself, and nothing writes into it while the user types: an input method that is composing
 * Chinese loses its place otherwise.
 */
export type ComposerInputHandle = {
  read(): string;
  /** Replaces the text; waits while an input method is composing. */
  change(update: (text: string) => string): void;
  focus(): void;
  blur(): void;
  isFocused(): boolean;
};

export type ComposerInputProps = {
  ref: Ref<ComposerInputHandle>;
  /** Tells every change, also of a text that was written into the field and not typed. */
  onChangeText: (text: string, isTyped: boolean) => void;
  /** The key that sends was pressed. */
  onSend: () => void;
  testID: string;
};

export type ComposerInputComponent = ComponentType<ComposerInputProps>;
