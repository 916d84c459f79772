import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { TextInput, TextInputKeyPressEvent } from 'react-native';

import { isComposingKey } from '@/platform/isComposingKey';

import { findChangedPart } from './changedPart';
import type { ComposerInputComponent } from './ComposerInput.types';
import { ComposerTextInput } from './ComposerTextInput';
import { fitHeight } from './fitHeight';
import { hasKeyboard } from './hasKeyboard';

/** Changes the text the way a key would, so that the browser can take it back in order. */
function edit(field: HTMLTextAreaElement, next: string) {
  if (document.activeElement === field) {
    const { start, end, text } = findChangedPart(field.value, next);
    field.setSelectionRange(start, end);
    document.execCommand(text ? 'insertText' : 'delete', false, text);
  }
  if (field.value !== next) field.value = next;
}

export const ComposerInput: ComposerInputComponent = ({
  ref,
  onChangeText,
  onKey,
  onTurnTo,
  onSend,
  testID,
}) => {
  const input = useRef<TextInput>(null);
  const isComposing = useRef(false);
  const isEditing = useRef(false);
  const width = useRef<number>(undefined);
  const waiting = useRef<(() => void)[]>([]);
  const getField = () => input.current as unknown as HTMLTextAreaElement | null;
  // Some browsers forget the cursor of a text that is changed while something else has the focus.
  const placed = useRef<number>(undefined);
  const getCursor = (field: HTMLTextAreaElement) => placed.current ?? field.selectionEnd;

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
    const onFocus = () => {
      if (placed.current !== undefined) field.setSelectionRange(placed.current, placed.current);
      placed.current = undefined;
      // The screen lock takes the field off the page, and then nothing tells that the composing has ended.
      onEnd();
    };
    // A press elsewhere ends the composing with the focus. One that leaves the focus here must end it too, since what
    // was chosen is to stand in the text before the next key.
    const onPress = (event: MouseEvent) => {
      if (!isComposing.current || !event.defaultPrevented) return;
      field.blur();
      field.focus();
    };
    field.addEventListener('compositionstart', onStart);
    field.addEventListener('compositionend', onEnd);
    field.addEventListener('focus', onFocus);
    window.addEventListener('mousedown', onPress);
    return () => {
      window.removeEventListener('mousedown', onPress);
      field.removeEventListener('focus', onFocus);
      field.removeEventListener('compositionstart', onStart);
      field.removeEventListener('compositionend', onEnd);
    };
  }, []);

  const turnTo = useEffectEvent(() => onTurnTo?.());
  useEffect(() => {
    const field = getField()!;
    const onTurn = () => turnTo();
    // On a computer the field keeps the focus all the time.
    const event = hasKeyboard ? 'click' : 'focus';
    field.addEventListener(event, onTurn);
    return () => field.removeEventListener(event, onTurn);
  }, []);

  /** Only typing brings the end into sight by itself. */
  const showEnd = (field: HTMLTextAreaElement) => {
    if (getCursor(field) === field.value.length) field.scrollTop = field.scrollHeight;
  };

  const tell = (isTyped: boolean) => {
    const field = getField();
    if (!field) return;
    fitHeight(field);
    onChangeText(field.value, isTyped);
  };

  useImperativeHandle(ref, () => ({
    read: () => getField()?.value ?? '',
    readWritten() {
      const field = getField();
      return { text: field?.value ?? '', cursor: field ? getCursor(field) : 0 };
    },
    change(update) {
      const write = () => {
        const field = getField();
        if (!field) return;
        const changed = update(field.value, getCursor(field));
        const next = typeof changed === 'string' ? changed : changed.text;
        if (next === field.value) return;
        // The browser tells of it as if it were typed.
        isEditing.current = true;
        edit(field, next);
        isEditing.current = false;
        if (typeof changed !== 'string') field.setSelectionRange(changed.cursor, changed.cursor);
        placed.current = document.activeElement === field ? undefined : field.selectionEnd;
        tell(false);
        showEnd(field);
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
    if (isComposingKey(key)) return;
    const isAlone = !(key.shiftKey || key.ctrlKey || key.metaKey || key.altKey);
    if (isAlone && onKey?.(key.key)) {
      event.preventDefault();
      return;
    }
    // On a touch screen the keyboard's return key is the only way to a new line.
    if (key.key !== 'Enter' || key.shiftKey || !hasKeyboard) return;
    event.preventDefault();
    onSend();
  };

  return (
    <ComposerTextInput
      ref={input}
      testID={testID}
      onChangeText={() => isEditing.current || tell(true)}
      onKeyPress={onKeyPress}
      // The send button, which comes with a text, leaves the field less room and so may make one more line.
      onLayout={({ nativeEvent }) => {
        const field = getField();
        if (!field || nativeEvent.layout.width === width.current) return;
        width.current = nativeEvent.layout.width;
        fitHeight(field, true);
        showEnd(field);
      }}
      numberOfLines={1}
    />
  );
};
