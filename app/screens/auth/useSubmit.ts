import { useState } from 'react';
import { Keyboard } from 'react-native';

import { showFailure } from '@/lib/showFailure';
import { getContext, type ServerContext } from '@/sync/context';

/** Sends a form, which stays as it is when that fails. A further press meanwhile does nothing. */
export function useSubmit(send: (context: ServerContext) => Promise<void>, tell = showFailure) {
  const [isSending, setSending] = useState(false);

  const submit = async () => {
    if (isSending) return;
    setSending(true);
    Keyboard.dismiss();
    try {
      const context = getContext();
      if (!context) throw new Error('No server to send the form to');
      await send(context);
    } catch (error) {
      tell(error);
    }
    setSending(false);
  };

  return { isSending, submit };
}
