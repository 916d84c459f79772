import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  text: string;
  left?: ReactNode;
  right?: ReactNode;
  onPress: () => void;
  /** It leads to where the user is. */
  current?: boolean;
  testID: string;
};

/** A row of the drawer. */
export function SidebarEntry({ text, left, right, onPress, current = false, testID }: Props) {
  const { titleText, borderColor } = useColors();
  return (
    <Touchable
      onPress={onPress}
      aria-current={current ? 'page' : undefined}
      style={[styles.row, current && { backgroundColor: borderColor }]}
      testID={testID}
    >
      <View style={styles.slot}>{left}</View>
      <Text numberOfLines={1} style={[sharedStyles.textSemibold, styles.text, { color: titleText }]}>
        {text}
      </Text>
      <View style={styles.slot}>{right}</View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 10, outlineOffset: -2 },
  slot: { width: 30, alignItems: 'center' },
  text: { flex: 1, fontSize: 14, marginVertical: 16 },
});
