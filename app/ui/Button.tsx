/*
 * Draws a pressable area with a title, or with a busy mark while it is loading. The type chooses
 * the colours unless the caller hands in others, and the remaining props go on to Touchable.
 */
import { isValidElement, memo, type ReactNode } from 'react';
import { type ColorValue, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';

import { LoadingIndicator } from './LoadingIndicator';
import { sharedStyles } from './sharedStyles';
import { Touchable, type TouchableProps } from './Touchable';

/**
 * pressedStyle is left out because the button sets its own.
 */
type Props = Omit<TouchableProps, 'children' | 'pressedStyle'> & {
  title: ReactNode;
  type?: 'primary' | 'secondary';
  disabled?: boolean;
  /** Shows a busy mark in place of the title and ignores presses. */
  loading?: boolean;
  backgroundColor?: ColorValue;
  color?: ColorValue;
  fontSize?: number;
  style?: StyleProp<ViewStyle>;
};

export const Button = memo(function Button({
  title,
  type = 'primary',
  disabled = false,
  loading = false,
  backgroundColor,
  color,
  fontSize = 16,
  style,
  ...props
}: Props) {
  const colors = useColors();
  const isPrimary = type === 'primary';
  const titleColor = color ?? (isPrimary ? colors.buttonText : colors.bodyText);
  const background = backgroundColor ?? (isPrimary ? colors.actionTintColor : colors.backgroundColor);

  // The order of the props matters: a caller can replace the accessibility values that stand
  // before the spread, but not what follows it. An element as title gets no label, since String
  // would make it "[object Object]". Only disabled fades the button; loading blocks presses at
  // full strength.
  return (
    <Touchable
      accessibilityLabel={isValidElement(title) ? undefined : String(title)}
      accessibilityState={{ disabled: disabled || loading, busy: loading }}
      {...props}
      disabled={disabled || loading}
      pressedStyle={styles.pressed}
      style={[styles.area, { backgroundColor: background }, disabled && sharedStyles.opacity5, style]}
    >
      {loading ? (
        <LoadingIndicator color={titleColor} style={styles.busy} />
      ) : (
        <Text
          style={[sharedStyles.textMedium, sharedStyles.textAlignCenter, { color: titleColor, fontSize }]}
        >
          {title}
        </Text>
      )}
    </Touchable>
  );
});

/**
 * A minimum height lets a large or wrapped title grow the button, and keeps it from shrinking
 * around the busy mark.
 */
const styles = StyleSheet.create({
  area: {
    minHeight: 48,
    justifyContent: 'center',
    paddingVertical: 4,
    paddingHorizontal: 14,
    borderRadius: 4,
    marginBottom: 12,
    outlineOffset: 2,
  },
  pressed: { opacity: 0.7 },
  busy: { alignSelf: 'center' },
});
