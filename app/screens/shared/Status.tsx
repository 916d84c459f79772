import type { StyleProp, TextStyle } from 'react-native';

import { useAppSelector } from '@/store';

import { StatusGlyph } from './StatusGlyph';

type Props = { /** The user's. */ id: string; size?: number; style?: StyleProp<TextStyle> };

/** Someone's presence as it changes; without a connection nobody knows it. */
export function Status({ id, size, style }: Props) {
  const status = useAppSelector(({ meteor, activeUsers }) =>
    meteor.connected ? activeUsers[id]?.status : 'loading',
  );
  return <StatusGlyph status={status} size={size} style={style} />;
}
