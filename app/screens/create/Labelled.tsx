/*
 * Stacks a semibold label in the theme's title colour above the children it is given, with the
 * same spacing for each part of a form that is wrapped in it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

/** A part of a form below its name. */
export function Labelled({ label, children }: { label: string; children: ReactNode }) {
  const { titleText } = useColors();
  return (
    <View style={styles.part}>
      <Text style={[sharedStyles.textSemibold, styles.label, { color: titleText }]}>{label}</Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  part: { marginTop: 20 },
  label: { fontSize: 14, marginBottom: 8 },
});
