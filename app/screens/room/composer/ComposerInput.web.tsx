import { useEffect, useImperativeHandle, useRef } from 'react';
import type { TextInput, TextInputKeyPressEvent } from 'react-native';

import type { ComposerInputComponent } from './ComposerInput.types';
import { ComposerTextInput } from './ComposerTextInput';

/** Some browsers end the composing before they tell the key that ended it; this code still marks such a key. */
const COMPOSING_KEY = 229;

/** On a touch screen the keyboard's return key is the only way to a new line. */
const hasKeyboard = window.matchMedia('(hover: hover) and (pointer: fine)').matches;

function fitHeight(field: HTMLTextAreaElement) {
  field.style.height = 'auto';
  field.style.height = `${field.scrollHeight}px`;
}

export const ComposerInput: ComposerInputComponent = ({ ref, onChangeText, onSend, testID }) => {
  const input = useRef<TextInput>(null);
  const isComposing = useRef(false);
  const waiting = useRef<(() => void)[]>([]);
  const getField = () => input.current as unknown as HTMLTextAreaElement | null;

  useEffect(() => {
    const field = getField()!;
    const onStart = () => {
      isComposing.current = true;
    };
    const onEnd = () => {
      isComposing.current = false;
      const due = waiting.current;
      waiting.current = [];
      // The composed text is told first.
      if (due.length) setTimeout(() => due.forEach((write) => write()));
    };
    field.addEventListener('compositionstart', onStart);
    field.addEventListener('compositionend', onEnd);
    return () => {
      field.removeEventListener('compositionstart', onStart);
      field.removeEventListener('compositionend', onEnd);
    };
  }, []);

  const tell = (isTyped: boolean) => {
    const field = getField();
    if (!field) return;
    fitHeight(field);
    onChangeText(field.value, isTyped);
  };

  useImperativeHandle(ref, () => ({
    read: () => getField()?.value ?? '',
    change(update) {
      const write = () => {
        const field = getField();
        const next = field && update(field.value);
        if (!field || next === field.value) return;
        field.value = next!;
        tell(false);
      };
      if (isComposing.current) waiting.current.push(write);
      else write();
    },
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => Boolean(input.current?.isFocused()),
  }));

  const onKeyPress = (event: TextInputKeyPressEvent) => {
    const key = event.nativeEvent as unknown as KeyboardEvent;
    if (key.key !== 'Enter' || key.shiftKey || !hasKeyboard) return;
    if (key.isComposing || key.keyCode === COMPOSING_KEY) return;
    event.preventDefault();
    onSend();
  };

  return (
    <ComposerTextInput
      ref={input}
      testID={testID}
      onChangeText={() => tell(true)}
      onKeyPress={onKeyPress}
      numberOfLines={1}
    />
  );
};
