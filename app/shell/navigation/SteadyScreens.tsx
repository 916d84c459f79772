/*
 * Wraps the screens in a view that is asked about a starting touch before its children are. Where
 * it answers true, it becomes the responder and the press reaches nothing beneath.
 */
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';

import { readPress } from '@/ui/doublePress';

import { isLate, notePress } from './screenPresses';
import type { SteadyScreensProps } from './SteadyScreens.types';

function takeLatePress({ nativeEvent }: GestureResponderEvent): boolean {
  const press = readPress(nativeEvent);
  // Asked before `notePress`, so that the press isn't compared with itself.
  const isTaken = isLate(press);
  notePress(press);
  return isTaken;
}

export const SteadyScreens = ({ children }: SteadyScreensProps) => (
  <View onStartShouldSetResponderCapture={takeLatePress} style={styles.screens}>
    {children}
  </View>
);

const styles = StyleSheet.create({ screens: { flex: 1 } });
