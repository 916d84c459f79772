/*
 * Draws a pressable icon whose colour and accessibility state come from the same isExpanded and
 * disabled values, so that sight and screen reader agree.
 */
import { StyleSheet } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

type Props = {
  icon: GlyphName;
  /**
   * Scales the icon alone: the button stays 40 by 40, and hitSlop adds 2 on each side, so presses
   * count within 44 by 44.
   */
  size?: number;
  /**
   * Read out by a screen reader, since the icon holds no text.
   */
  label: string;
  onPress: () => void;
  /** What it opens is open. */
  isExpanded?: boolean;
  disabled?: boolean;
  testID: string;
};

/** A button beside the composer's field. */
export function ImageButton({
  icon,
  size = 28,
  label,
  onPress,
  isExpanded,
  disabled = false,
  testID,
}: Props) {
  const { auxiliaryTintColor, tintColor } = useColors();
  return (
    <Touchable
      onPress={onPress}
      disabled={disabled}
      accessibilityLabel={label}
      accessibilityState={{ expanded: isExpanded, disabled }}
      hitSlop={2}
      style={[styles.button, disabled && styles.disabled]}
      testID={testID}
    >
      <CustomIcon name={icon} size={size} color={isExpanded ? tintColor : auxiliaryTintColor} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.5 },
});
