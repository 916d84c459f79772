/*
 * Draws a button that joins a call through the message context and shows itself busy until the
 * joining settles.
 */
import { useState } from 'react';

import i18n from '@/i18n';
import { useOnePress } from '@/ui/useOnePress';

import { useMessageContext } from '../MessageContext';
import { PartButton } from './PartButton';

/** Joins the call that the message tells of. */
export function CallButton() {
  const { callJitsi } = useMessageContext();
  const [isCalling, setCalling] = useState(false);
  const join = useOnePress(async () => {
    setCalling(true);
    // Clears the busy state after a failure as well, so the button can be pressed again.
    await callJitsi?.().finally(() => setCalling(false));
  });
  if (!callJitsi) return null;
  return (
    <PartButton
      icon="camera"
      label={i18n.t(isCalling ? 'Connecting' : 'Click_to_join')}
      onPress={join}
      isBusy={isCalling}
      testID="message-call-join"
    />
  );
}
