import { useIsFocused } from '@react-navigation/native';
import { type RefObject, useEffect, useRef } from 'react';

import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';
import { handleCommandSubmit, handleCommandTyping } from '@/shell/keyCommands';

import type { ComposerInputHandle } from './ComposerInput.types';

/** A tablet's hardware keyboard, while the screen is in front: Tab goes to the field and away from it, Return sends. */
export function useComposerKeys(input: RefObject<ComposerInputHandle | null>, submit: () => void) {
  const isFocused = useIsFocused();
  const latest = useRef(submit);
  useEffect(() => {
    latest.current = submit;
  });

  useEffect(() => {
    if (!isFocused) return;
    const field = input.current;
    const onKey = ({ event }: AppEvents['KEY_COMMAND']) => {
      if (handleCommandSubmit(event)) latest.current();
      else if (handleCommandTyping(event)) field?.[field.isFocused() ? 'blur' : 'focus']();
    };
    AppEventEmitter.on('KEY_COMMAND', onKey);
    return () => {
      AppEventEmitter.off('KEY_COMMAND', onKey);
      field?.blur();
    };
  }, [input, isFocused]);
}
