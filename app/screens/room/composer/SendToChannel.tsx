/*
 * Draws a labelled checkbox whose whole row takes the press.
 */
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

/**
 * The caller owns the choice: a press only calls onPress, and the box changes once isOn comes back
 * different. Icon, colour and the checked state for screen readers all follow isOn, so they can't
 * disagree.
 */
type Props = { isOn: boolean; onPress: () => void };

/** Has a thread's reply shown in the room as well. */
export function SendToChannel({ isOn, onPress }: Props) {
  const { auxiliaryText, tintColor } = useColors();
  return (
    <Touchable
      choice={{ role: 'checkbox', checked: isOn }}
      onPress={onPress}
      testID="messagebox-send-to-channel"
      style={styles.row}
    >
      <CustomIcon
        name={isOn ? 'checkbox-checked' : 'checkbox-unchecked'}
        size={24}
        color={isOn ? tintColor : auxiliaryText}
      />
      <Text style={[sharedStyles.textRegular, styles.label, { color: auxiliaryText }]}>
        {i18n.t('Messagebox_Send_to_channel')}
      </Text>
    </Touchable>
  );
}

/**
 * alignSelf keeps the row as wide as its content; stretched, it would also take presses on the
 * empty space beside the label.
 */
const styles = StyleSheet.create({
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    paddingHorizontal: 12,
  },
  label: { fontSize: 12, marginStart: 6 },
});
