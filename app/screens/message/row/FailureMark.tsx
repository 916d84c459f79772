import { StyleSheet } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';

import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';

/**
 * Stands beside a message that was not sent, and offers what can be done about it. For the keyboard and for screen readers the
 * message itself says and does so.
 */
export function FailureMark() {
  const { dangerColor } = useColors();
  const { onErrorPress } = useMessageContext();
  return (
    <MessagePartTouchable
      onPress={onErrorPress}
      aria-hidden
      tabIndex={-1}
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
