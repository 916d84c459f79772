import { useIsFocused } from '@react-navigation/native';
import { type RefObject, useEffect, useRef } from 'react';

import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';
import { handleCommandShowUpload, handleCommandSubmit, handleCommandTyping } from '@/lib/keyCommands';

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
    const onKey = ({ event }: AppEvents['KEY_COMMAND']) => {
      if (handleCommandSubmit(event)) latest.current.submit();
      else if (handleCommandShowUpload(event)) latest.current.toggleFiles();
      else if (handleCommandTyping(event)) field?.[field.isFocused() ? 'blur' : 'focus']();
    };
    AppEventEmitter.on('KEY_COMMAND', onKey);
    return () => {
      AppEventEmitter.off('KEY_COMMAND', onKey);
      field?.blur();
    };
  }, [input, isFocused]);
}
