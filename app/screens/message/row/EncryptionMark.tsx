import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';

import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';

/** Stands beside an encrypted message, and explains what that is. */
export function EncryptionMark() {
  const { auxiliaryText } = useColors();
  const { onEncryptedPress } = useMessageContext();
  return (
    <MessagePartTouchable
      onPress={onEncryptedPress}
      accessibilityLabel={i18n.t('end_to_end_encryption')}
      style={styles.area}
      testID="message-encrypted"
    >
      <CustomIcon name="encrypted" size={16} color={auxiliaryText} />
    </MessagePartTouchable>
  );
}

const styles = StyleSheet.create({
  // As large as a finger, without taking the room for it.
  area: { width: 44, height: 44, margin: -12, alignItems: 'center', justifyContent: 'center' },
});
