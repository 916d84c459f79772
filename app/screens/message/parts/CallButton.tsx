import i18n from '@/i18n';

import { useMessageContext } from '../MessageContext';
import { PartButton } from './PartButton';

/** Joins the call that the message tells of. */
export function CallButton() {
  const { callJitsi } = useMessageContext();
  if (!callJitsi) return null;
  return (
    <PartButton
      icon="camera"
      label={i18n.t('Click_to_join')}
      onPress={callJitsi}
      testID="message-call-join"
    />
  );
}
