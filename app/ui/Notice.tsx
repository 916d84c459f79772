/*
 * Fills an empty place with an icon, a title and, where given, a hint and a button, centred across
 * the width and set down from the top by a space that depends on the window's height.
 */
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';

import { Button } from './Button';
import { CustomIcon, type GlyphName } from './CustomIcon';
import { sharedStyles } from './sharedStyles';

/**
 * The button needs both `action` and `onPress`; with just one of them it is left out.
 */
type Props = { icon: GlyphName; title: string; hint?: string; action?: string; onPress?: () => void };

/** A phone on its side has no room for space above. */
const LOW = 500;

/** Stands where there is nothing to show, and says what can be done. */
export function Notice({ icon, title, hint, action, onPress }: Props) {
  const { auxiliaryText, titleText } = useColors();
  const { height } = useDimensions();
  // At a height of 390 the space above is 16, at 800 it is 96; at exactly 500 it is still 96.
  return (
    <View style={[styles.notice, height < LOW && styles.low]}>
      <CustomIcon name={icon} size={48} color={auxiliaryText} />
      <Text style={[sharedStyles.textMedium, styles.title, { color: titleText }]}>{title}</Text>
      {hint ? (
        <Text style={[sharedStyles.textRegular, styles.hint, { color: auxiliaryText }]}>{hint}</Text>
      ) : null}
      {action && onPress ? <Button title={action} onPress={onPress} style={styles.button} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { alignItems: 'center', paddingTop: 96, paddingHorizontal: 32 },
  low: { paddingTop: 16 },
  title: { fontSize: 17, marginTop: 16, textAlign: 'center' },
  hint: { fontSize: 14, lineHeight: 20, marginTop: 6, textAlign: 'center' },
  button: { minWidth: 160, marginTop: 24 },
});
