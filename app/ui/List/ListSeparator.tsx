/*
 * Draws a list's separator line in the theme's separator colour, which comes last and so wins over
 * a background in `style`.
 */
import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';

import { sharedStyles } from '../sharedStyles';

export const ListSeparator = memo(function ListSeparator({ style }: { style?: StyleProp<ViewStyle> }) {
  const { separatorColor } = useColors();
  return <View style={[sharedStyles.separator, style, { backgroundColor: separatorColor }]} />;
});
