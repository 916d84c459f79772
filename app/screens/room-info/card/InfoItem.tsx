import { StyleSheet, Text, View } from 'react-native';

import { Markdown } from '@/screens/message/markdown/Markdown';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

type Props = {
  label: string;
  /** Without one there is nothing to show. */
  text?: string | null;
  testID?: string;
};

/** One thing that is known of a room or a visitor. */
export function InfoItem({ label, text, testID }: Props) {
  const { titleText, auxiliaryText } = useColors();
  if (!text) return null;
  return (
    <View style={styles.item} testID={testID}>
      <Text style={[sharedStyles.textMedium, styles.label, { color: titleText }]}>{label}</Text>
      <Markdown msg={text} style={[styles.text, { color: auxiliaryText }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  item: { gap: 6 },
  label: { fontSize: 14 },
  text: { fontSize: 14, lineHeight: 20, userSelect: 'text' },
});
