import { useIsFocused } from '@react-navigation/native';
import { type RefObject, useEffect, useRef } from 'react';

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
export function useComposerKeys(input: RefObject<ComposerInputHandle | null>, acts: Acts) {
  const isFocused = useIsFocused();
  const latest = useRef(acts);
  useEffect(() => {
    latest.current = acts;
  });

  useEffect(() => {
    if (!isFocused) return;
    const field = input.current;
    const stop = onKeyCommand((key) => {
      if (handleCommandSubmit(key)) latest.current.submit();
      else if (handleCommandShowUpload(key)) latest.current.toggleFiles();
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
