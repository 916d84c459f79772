import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';

import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';

/** Stands beside a message that was not sent, and offers what can be done about it. */
export function FailureMark() {
  const { dangerColor } = useColors();
  const { onErrorPress } = useMessageContext();
  return (
    <MessagePartTouchable
      onPress={onErrorPress}
      accessibilityLabel={i18n.t('Resend')}
      style={styles.area}
      testID="message-error"
    >
      <CustomIcon name="warning" size={20} color={dangerColor} />
    </MessagePartTouchable>
  );
}

const styles = StyleSheet.create({
  // As large as a finger, without taking the room for it.
  area: { width: 44, height: 44, margin: -6, alignItems: 'center', justifyContent: 'center' },
});
