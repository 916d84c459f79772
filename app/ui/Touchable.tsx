import type { Ref } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type View,
  type ViewStyle,
} from 'react-native';

import { useColors } from '@/theme';

export type TouchableProps = Omit<PressableProps, 'style'> & {
  ref?: Ref<View>;
  style?: StyleProp<ViewStyle>;
  /** Laid over `style` while pressed; a dimmed look when left out. */
  pressedStyle?: StyleProp<ViewStyle>;
};

/** The pressable area of every shared control: one press feedback and one focus ring. */
export function Touchable({ style, pressedStyle = styles.pressed, ...props }: TouchableProps) {
  const { tintColor } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      {...props}
      style={({ pressed }) => [{ outlineColor: tintColor }, style, pressed && pressedStyle]}
    />
  );
}

const styles = StyleSheet.create({ pressed: { opacity: 0.5 } });
