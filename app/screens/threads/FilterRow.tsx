/*
 * Draws one pressable line with a translated text and, if given, an icon at its end. Whatever else
 * is passed goes on to Touchable.
 */
import { StyleSheet, Text } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable, type TouchableProps } from '@/ui/Touchable';

type Props = TouchableProps & { text: TextKey; icon?: GlyphName };

/** A line of the filter: what is shown now, or one of the choices. */
export function FilterRow({ text, icon, ...props }: Props) {
  const { backgroundColor, auxiliaryText } = useColors();
  // The props are spread after style, so a style from the caller would replace the one here
  // entirely.
  return (
    <Touchable style={[styles.row, { backgroundColor }]} {...props}>
      <Text style={[sharedStyles.textRegular, styles.text, { color: auxiliaryText }]}>{i18n.t(text)}</Text>
      {icon ? <CustomIcon name={icon} size={22} color={auxiliaryText} /> : null}
    </Touchable>
  );
}

/**
 * As minHeight is no fixed height, larger text can stretch the row. The negative offset draws the
 * outline inside it.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    outlineOffset: -2,
  },
  text: { flex: 1, fontSize: 16 },
});
