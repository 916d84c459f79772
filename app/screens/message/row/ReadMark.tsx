/*
 * Draws a small check in the theme's tint at the end of its row, with a label for screen readers,
 * since the icon alone says nothing to them.
 */
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';

/** Others have read the message. */
export function ReadMark() {
  const { tintColor } = useColors();
  return (
    <CustomIcon
      name="check"
      size={15}
      color={tintColor}
      accessibilityLabel={i18n.t('Read_Receipt')}
      style={styles.mark}
    />
  );
}

const styles = StyleSheet.create({ mark: { alignSelf: 'flex-end', lineHeight: 20 } });
