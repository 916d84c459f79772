import { useImperativeHandle, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import { device } from '@/platform/device';

import type { ComposerInputComponent } from './ComposerInput.types';
import { ComposerTextInput } from './ComposerTextInput';

// A hardware keyboard is common here, and tells its return key only so.
const returnKeySends = device.isAndroid && device.isTablet;

type Selection = { start: number; end: number };

export const ComposerInput: ComposerInputComponent = ({ ref, onChangeText, onTurnTo, onSend, testID }) => {
  const field = useRef<TextInput>(null);
  const text = useRef('');
  const cursor = useRef(0);
  const [written, setWritten] = useState<{ text: string; stands: boolean; selection?: Selection }>({
    text: '',
    stands: false,
  });

  const tell = (next: string, isTyped: boolean) => {
    text.current = next;
    onChangeText(next, isTyped);
  };

  useImperativeHandle(ref, () => ({
    read: () => text.current,
    readWritten: () => ({ text: text.current, cursor: cursor.current }),
    change(update) {
      const changed = update(text.current, cursor.current);
      const next = typeof changed === 'string' ? changed : changed.text;
      if (next === text.current) return;
      const place = typeof changed === 'string' ? undefined : changed.cursor;
      cursor.current = place ?? next.length;
      const selection = place === undefined ? undefined : { start: place, end: place };
      setWritten({ text: next, stands: true, selection });
      tell(next, false);
    },
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
    isFocused: () => Boolean(field.current?.isFocused()),
  }));

  return (
    <ComposerTextInput
      ref={field}
      testID={testID}
      // A written text is pushed into the field once; from the next key on the field is on its own again.
      value={written.stands ? written.text : undefined}
      defaultValue={written.text}
      onFocus={onTurnTo}
      onChangeText={(next) => {
        if (written.stands) setWritten({ text: written.text, stands: false });
        tell(next, true);
      }}
      selection={written.selection}
      onSelectionChange={({ nativeEvent: { selection } }) => {
        cursor.current = Math.max(selection.start, selection.end);
        // It has been moved where it was told to; from here on the user moves it.
        if (written.selection) setWritten({ ...written, selection: undefined });
      }}
      {...(returnKeySends && {
        returnKeyType: 'send',
        submitBehavior: 'submit',
        onSubmitEditing: onSend,
      })}
    />
  );
};
