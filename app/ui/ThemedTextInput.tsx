/*
 * Gives the platform's text input the theme's colours and an alignment that follows the layout
 * direction. Other props come last and replace the defaults set here, while a style is merged.
 */
import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';

import { layoutDirection } from '@/platform/layoutDirection';
import { useColors, useTheme } from '@/theme';

export type ThemedTextInputProps = TextInputProps & { ref?: Ref<TextInput> };

/** A bare text field. */
export function ThemedTextInput({ style, ...props }: ThemedTextInputProps) {
  const { theme } = useTheme();
  const colors = useColors();
  // The order of the styles matters: a caller's style may change the colours, but the alignment
  // comes after it and wins.
  return (
    <TextInput
      style={[
        { color: colors.titleText, outlineColor: colors.tintColor },
        style,
        { textAlign: layoutDirection.isRTL() ? 'right' : 'left' },
      ]}
      placeholderTextColor={colors.auxiliaryText}
      keyboardAppearance={theme === 'light' ? 'light' : 'dark'}
      {...props}
    />
  );
}
