/** What makes any element of react-native-web hear presses as its `Pressable` does. */
declare module 'react-native-web/dist/modules/usePressEvents' {
  import type { RefObject } from 'react';
  import type { TextProps } from 'react-native';

  export default function usePressEvents(
    host: RefObject<unknown>,
    presses: Pick<TextProps, 'onPress' | 'onLongPress'>,
  ): TextProps;
}
