/*
 * Draws a glyph at the lists' common icon size, centred in a box; `style` applies to the box,
 * while `testID` goes to the glyph.
 */
import { memo } from 'react';
import { type ColorValue, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';

import { CustomIcon, type GlyphName } from '../CustomIcon';
import { ICON_SIZE } from './constants';

type Props = { name: GlyphName; color?: ColorValue | null; style?: StyleProp<ViewStyle>; testID?: string };

export const ListIcon = memo(function ListIcon({ name, color, style, testID }: Props) {
  // Stands in for a `color` of null as well as for one left out.
  const { auxiliaryText } = useColors();
  return (
    <View style={[styles.box, style]}>
      <CustomIcon name={name} size={ICON_SIZE} color={color ?? auxiliaryText} testID={testID} />
    </View>
  );
});

const styles = StyleSheet.create({ box: { alignItems: 'center', justifyContent: 'center' } });
