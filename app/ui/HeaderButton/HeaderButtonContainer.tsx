/*
 * Lays header buttons out in a centred row with a margin of 5 on the outer side, which follows the
 * reading direction because it is set by start and end.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

type Props = { children: ReactNode; /** Stands before the title, not after it. */ left?: boolean };

export function HeaderButtonContainer({ children, left = false }: Props) {
  return <View style={[styles.container, left ? styles.left : styles.right]}>{children}</View>;
}

const styles = StyleSheet.create({
  container: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  left: { marginStart: 5 },
  right: { marginEnd: 5 },
});
