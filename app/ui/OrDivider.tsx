/*
 * Draws the translated "OR" in the middle of a row with a thin rule on either side, coloured by
 * the theme.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import { sharedStyles } from './sharedStyles';

/** Stands between two alternatives. */
export const OrDivider = memo(function OrDivider() {
  const colors = useColors();
  // One element serves twice, as an element only describes a view and each place gets a view of
  // its own. With flex 1 both share equally what the word leaves free.
  const line = <View style={[styles.line, { backgroundColor: colors.borderColor }]} />;
  return (
    <View style={styles.row}>
      {line}
      <Text style={[sharedStyles.textMedium, styles.text, { color: colors.auxiliaryText }]}>
        {i18n.t('OR')}
      </Text>
      {line}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginVertical: 24 },
  line: { flex: 1, height: 1 },
  text: { fontSize: 14, marginHorizontal: 14 },
});
