import { useIsFocused } from '@react-navigation/native';
import { type RefObject, useEffect, useEffectEvent } from 'react';

import {
  handleCommandShowUpload,
  handleCommandSubmit,
  handleCommandTyping,
  onKeyCommand,
} from '@/lib/keyCommands';

import type { ComposerInputHandle } from './ComposerInput.types';

type Acts = { submit: () => void; toggleFiles: () => void };

/**
 * A tablet's hardware keyboard, while the screen is in front: Tab goes to the field and away from it, Return sends, and
 * Command + U opens the menu of attachments.
 */
export function useComposerKeys(input: RefObject<ComposerInputHandle | null>, { submit, toggleFiles }: Acts) {
  const isFocused = useIsFocused();
  const onSubmit = useEffectEvent(submit);
  const onUpload = useEffectEvent(toggleFiles);

  useEffect(() => {
    if (!isFocused) return;
    const field = input.current;
    const stop = onKeyCommand((key) => {
      if (handleCommandSubmit(key)) onSubmit();
      else if (handleCommandShowUpload(key)) onUpload();
      else if (handleCommandTyping(key)) field?.[field.isFocused() ? 'blur' : 'focus']();
      else return false;
      return true;
    });
    return () => {
      stop();
      field?.blur();
    };
  }, [input, isFocused]);
}
