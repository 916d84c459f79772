import type { ReactNode } from 'react';
import { View } from 'react-native';

import { useColors } from '@/theme';

import { keepFocus } from '../keepFocus';

type Props = { height: number; children: ReactNode };

/** Lies on the messages above the composer: they would jump with every letter if it pushed them. */
export function Floating({ height, children }: Props) {
  const { backdropColor } = useColors();
  const boxShadow = [{ offsetX: 0, offsetY: -2, blurRadius: 8, color: `${backdropColor}29` }];
  return (
    <View {...keepFocus} style={{ height, marginTop: -height, zIndex: 1, ...(height > 0 && { boxShadow }) }}>
      {children}
    </View>
  );
}
