/*
 * Draws the check icon in the tint colour, 22 points square with 15 on either side, so it takes 52
 * points of a row's width unless `style` changes that.
 */
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

import { useColors } from '@/theme';

import { CustomIcon } from '../CustomIcon';

/** Marks a chosen row. */
export function CheckMark({ style }: { style?: StyleProp<TextStyle> }) {
  const { tintColor } = useColors();
  return <CustomIcon name="check" size={22} color={tintColor} style={[styles.mark, style]} />;
}

const styles = StyleSheet.create({ mark: { width: 22, height: 22, marginHorizontal: 15 } });
