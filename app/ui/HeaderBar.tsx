/*
 * Draws a header as one row from up to three render functions, called in the order left, title,
 * right, below a safe area that pads the top and sides. A slot that is not given leaves no
 * placeholder behind.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { useColors } from '@/theme';

import { headerHeight } from './headerMetrics';
import { sharedStyles } from './sharedStyles';

type Props = {
  headerLeft?: () => ReactNode;
  headerTitle?: () => ReactNode;
  headerRight?: () => ReactNode;
};

/** The header of screens that don't use the navigator's. */
export function HeaderBar({ headerLeft, headerTitle, headerRight }: Props) {
  const { headerBackground: backgroundColor, headerBorder } = useColors();
  return (
    <SafeAreaView edges={['top', 'left', 'right']} style={{ backgroundColor }}>
      <View
        style={[
          styles.row,
          sharedStyles.separatorBottom,
          { backgroundColor, borderBottomColor: headerBorder },
        ]}
      >
        {headerLeft?.()}
        {headerTitle?.()}
        {headerRight?.()}
      </View>
    </SafeAreaView>
  );
}

/**
 * Nothing here pushes the slots apart: unless the title stretches, all of them gather in the
 * middle.
 */
const styles = StyleSheet.create({
  row: { height: headerHeight, flexDirection: 'row', justifyContent: 'center', elevation: 0 },
});
