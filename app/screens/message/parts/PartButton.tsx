/*
 * Draws the filled button shared by the parts of a message: an icon or spinner followed by a
 * label. It keeps no state, so the caller decides through isBusy when the work begins and ends.
 */
import { ActivityIndicator, StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { MessagePartTouchable } from '../MessagePartTouchable';

type Props = {
  icon: GlyphName;
  iconSize?: number;
  label?: string;
  /**
   * Without it the button is still drawn, only with no handler; a caller that wants it gone must
   * leave it out.
   */
  onPress?: () => void;
  /** What was asked for is under way; a further press does nothing. */
  isBusy?: boolean;
  testID?: string;
};

/** What a message invites to do. */
export function PartButton({ icon, iconSize = 16, label, onPress, isBusy, testID }: Props) {
  // While busy, the handler is withheld and the spinner takes the icon's size, so the label keeps
  // its place.
  const { tintColor, buttonText } = useColors();
  return (
    <MessagePartTouchable
      onPress={isBusy ? undefined : onPress}
      hitSlop={4}
      style={[styles.button, { backgroundColor: tintColor }]}
      testID={testID}
    >
      {isBusy ? (
        <ActivityIndicator size={iconSize} color={buttonText} />
      ) : (
        <CustomIcon name={icon} size={iconSize} color={buttonText} />
      )}
      <Text style={[sharedStyles.textSemibold, styles.label, { color: buttonText }]}>{label}</Text>
    </MessagePartTouchable>
  );
}

/**
 * A minimum height of 36 with a hitSlop of 4 above and below gives 44 to press, and the button can
 * still grow with larger text.
 */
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
