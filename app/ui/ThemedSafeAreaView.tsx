import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { type Edge, SafeAreaView } from 'react-native-safe-area-context';

import { useColors } from '@/theme';

const SIDES: Edge[] = ['left', 'right'];

type Props = ComponentProps<typeof SafeAreaView> & {
  /** Keeps clear of the side edges only (the default); false keeps clear of all. */
  vertical?: boolean;
};

/** The outer container of a screen. */
export function ThemedSafeAreaView({ vertical = true, style, ...props }: Props) {
  const { auxiliaryBackground } = useColors();
  return (
    <SafeAreaView
      edges={vertical ? SIDES : undefined}
      style={[styles.container, { backgroundColor: auxiliaryBackground }, style]}
      {...props}
    />
  );
}

const styles = StyleSheet.create({ container: { flex: 1 } });
