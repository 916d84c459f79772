import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { MessagePartTouchable } from '../MessagePartTouchable';

type Props = { icon: GlyphName; iconSize?: number; label?: string; onPress?: () => void; testID?: string };

/** What a message invites to do. */
export function PartButton({ icon, iconSize = 16, label, onPress, testID }: Props) {
  const { tintColor, buttonText } = useColors();
  return (
    <MessagePartTouchable
      onPress={onPress}
      hitSlop={4}
      style={[styles.button, { backgroundColor: tintColor }]}
      testID={testID}
    >
      <CustomIcon name={icon} size={iconSize} color={buttonText} />
      <Text style={[sharedStyles.textSemibold, styles.label, { color: buttonText }]}>{label}</Text>
    </MessagePartTouchable>
  );
}

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 36,
    paddingHorizontal: 14,
    borderRadius: 4,
  },
  label: { fontSize: 12, lineHeight: 18 },
});
