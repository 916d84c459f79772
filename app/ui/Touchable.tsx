import { type Ref, useId } from 'react';
import {
  type AccessibilityRole,
  type GestureResponderEvent,
  Platform,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type View,
  type ViewStyle,
} from 'react-native';

import { useColors } from '@/theme';

import { isDouble, mayBeDouble, type Press, readPress } from './doublePress';

/** What a press chooses: one among others, or any number of them. */
export type Choice = { role: 'checkbox' | 'radio'; checked: boolean };

export type TouchableProps = Omit<PressableProps, 'style'> & {
  ref?: Ref<View>;
  style?: StyleProp<ViewStyle>;
  /** For all that is chosen by a press. Whoever draws it chosen says it here. */
  choice?: Choice;
  /** Laid over `style` while pressed; a dimmed look when left out. */
  pressedStyle?: StyleProp<ViewStyle>;
};

let lastPress: (Press & { on: string }) | undefined;

/** Whether a press is the second of a double one, whose first has put something else under the finger. */
function isStray(on: string, event: GestureResponderEvent | undefined): boolean {
  if (!event?.nativeEvent) return false;
  const press = { ...readPress(event.nativeEvent), on };
  const isStray = lastPress?.on !== on && mayBeDouble(event.nativeEvent) && isDouble(press, lastPress);
  // A whole series of presses is meant.
  if (!isStray) lastPress = press;
  return isStray;
}

/** Tells a browser too what state a control is in: it reads no `accessibilityState`. */
function describeState({ choice, ...props }: TouchableProps): object {
  const { role, accessibilityRole = 'button', accessibilityState: state } = props;
  // What leads to where the user is already counts as chosen on a phone.
  if ('aria-current' in props) return { accessibilityState: { ...state, selected: !!props['aria-current'] } };
  if (choice) {
    // In a browser's menu only such a row can be a choice.
    const isInMenu = Platform.OS === 'web' && accessibilityRole === 'menuitem';
    return {
      accessibilityRole: (isInMenu ? `menuitem${choice.role}` : choice.role) as AccessibilityRole,
      'aria-checked': choice.checked,
    };
  }
  if (!state) return {};
  // A button can't be selected, only pressed in.
  const chosen = (role ?? accessibilityRole) === 'button' ? 'aria-pressed' : 'aria-selected';
  return {
    'aria-busy': state.busy,
    'aria-checked': state.checked,
    'aria-expanded': state.expanded,
    [chosen]: state.selected,
  };
}

/** The pressable area of every shared control: one press feedback and one focus ring. */
export function Touchable({
  style,
  pressedStyle = styles.pressed,
  onPress,
  choice,
  ...props
}: TouchableProps) {
  const { tintColor } = useColors();
  const id = useId();
  return (
    <Pressable
      accessibilityRole="button"
      {...props}
      {...describeState({ choice, ...props })}
      onPress={onPress && ((event) => void (isStray(id, event) || onPress(event)))}
      style={({ pressed }) => [{ outlineColor: tintColor }, style, pressed && pressedStyle]}
    />
  );
}

const styles = StyleSheet.create({ pressed: { opacity: 0.5 } });
