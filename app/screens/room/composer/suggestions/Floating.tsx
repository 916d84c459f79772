import { type ReactNode, useState } from 'react';
import { View } from 'react-native';

import { useColors } from '@/theme';

import { keepFocus } from '../keepFocus';

type Props = { height: number; children: ReactNode };

/** Lies on the messages above the composer: they would jump with every letter if it pushed them. */
export function Floating({ height: wanted, children }: Props) {
  const { backdropColor } = useColors();
  // A low window with a keyboard, or large text, leaves less: what stood higher would be out of reach.
  const [room, setRoom] = useState(Infinity);
  const height = Math.min(wanted, room);
  const boxShadow = [{ offsetX: 0, offsetY: -2, blurRadius: 8, color: `${backdropColor}29` }];
  return (
    <View
      {...keepFocus}
      onLayout={({ nativeEvent: { layout } }) => setRoom(layout.y + layout.height)}
      style={{ height, marginTop: -height, zIndex: 1, ...(height > 0 && { boxShadow }) }}
    >
      {children}
    </View>
  );
}
