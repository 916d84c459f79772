import { StyleSheet } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { Markdown } from '@/screens/message/markdown/Markdown';

/** A text in which what matters stands between single asterisks. */
export const Explanation = ({ text }: { text: TextKey }) => (
  <Markdown msg={i18n.t(text).replace(/\*/g, '**')} style={styles.text} />
);

const styles = StyleSheet.create({ text: { fontSize: 14, lineHeight: 22 } });
