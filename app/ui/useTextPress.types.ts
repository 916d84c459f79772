import type { TextProps } from 'react-native';

/** Has a part of a text hear presses, also long ones: answers what to hand to its `Text`. */
export type UseTextPress = (presses: Pick<TextProps, 'onPress' | 'onLongPress'>) => TextProps;
