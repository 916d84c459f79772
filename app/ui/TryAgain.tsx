/*
 * Fills its space with an icon above a hint, both inside one touchable, so a press anywhere on it
 * reaches the caller's onPress. With lazyPart that press either starts another load or, under a
 * hint of its own, restarts the app.
 */
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import { CustomIcon, type GlyphName } from './CustomIcon';
import { sharedStyles } from './sharedStyles';
import { Touchable, type TouchableProps } from './Touchable';

type Props = Pick<TouchableProps, 'onPress' | 'onLongPress' | 'testID'> & {
  /** Where loading it again is no help. */
  hint?: string;
  /**
   * Left out, it is 'warning', the one glyph drawn in the danger colour; others take the colour of
   * the hint.
   */
  iconName?: GlyphName;
};

/** Stands where something could not be loaded, and loads it again. */
export function TryAgain({ hint = i18n.t('Try_again'), iconName = 'warning', ...props }: Props) {
  const { auxiliaryText, dangerColor } = useColors();
  return (
    <Touchable {...props} style={styles.container}>
      <CustomIcon name={iconName} size={40} color={iconName === 'warning' ? dangerColor : auxiliaryText} />
      <Text style={[sharedStyles.textMedium, styles.hint, { color: auxiliaryText }]}>{hint}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 12 },
  hint: { fontSize: 16, lineHeight: 24, textAlign: 'center' },
});
