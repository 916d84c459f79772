/*
 * Draws the labelled button that hands a press to its caller; whether there is anything to send is
 * not looked at here.
 */
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

export function SendButton({ onPress }: { onPress: () => void }) {
  const { tintColor, buttonText } = useColors();
  return (
    <Touchable
      onPress={onPress}
      hitSlop={4}
      testID="messagebox-send-message"
      style={[styles.button, { backgroundColor: tintColor }]}
    >
      <Text style={[sharedStyles.textSemibold, styles.label, { color: buttonText }]}>{i18n.t('Send')}</Text>
    </Touchable>
  );
}

/**
 * With the hitSlop of 4 on each side, the height of 40 answers touches over 48.
 */
const styles = StyleSheet.create({
  button: {
    minWidth: 50,
    paddingHorizontal: 8,
    height: 40,
    marginStart: 8,
    borderRadius: 4,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { fontSize: 12 },
});
