import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';

import { showFailure } from '@/lib/showFailure';
import { getContext, type ServerContext } from '@/sync/context';

/**
 * Sends a form, which stays as it is when that fails. A further press meanwhile does nothing, and whoever has left the form is
 * told nothing of it: somebody else may sit there by then.
 */
export function useSubmit(send: (context: ServerContext) => Promise<void>, tell = showFailure) {
  const [isSending, setSending] = useState(false);
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  const submit = async () => {
    if (isSending) return;
    setSending(true);
    Keyboard.dismiss();
    try {
      const context = getContext();
      if (!context) throw new Error('No server to send the form to');
      await send(context);
    } catch (error) {
      if (isOpen.current) tell(error);
    }
    setSending(false);
  };

  return { isSending, submit };
}
