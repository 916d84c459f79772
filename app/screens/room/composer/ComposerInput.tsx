import { useImperativeHandle, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import { device } from '@/platform/device';

import type { ComposerInputComponent } from './ComposerInput.types';
import { ComposerTextInput } from './ComposerTextInput';

// A hardware keyboard is common here, and tells its return key only so.
const returnKeySends = device.isAndroid && device.isTablet;

export const ComposerInput: ComposerInputComponent = ({ ref, onChangeText, onSend, testID }) => {
  const field = useRef<TextInput>(null);
  const text = useRef('');
  const [written, setWritten] = useState({ text: '', stands: false });

  const tell = (next: string, isTyped: boolean) => {
    text.current = next;
    onChangeText(next, isTyped);
  };

  useImperativeHandle(ref, () => ({
    read: () => text.current,
    change(update) {
      const next = update(text.current);
      if (next === text.current) return;
      setWritten({ text: next, stands: true });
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
      onChangeText={(next) => {
        if (written.stands) setWritten({ text: written.text, stands: false });
        tell(next, true);
      }}
      {...(returnKeySends && {
        returnKeyType: 'send',
        submitBehavior: 'submit',
        onSubmitEditing: onSend,
      })}
    />
  );
};
