import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedTextInput, type ThemedTextInputProps } from '@/ui/ThemedTextInput';

const MAX_HEIGHT = 240;

/** The look that the composer's field has on every device. */
export function ComposerTextInput(props: ThemedTextInputProps) {
  const { chatComponentBackground: backgroundColor } = useColors();
  // A keyboard leaves a browser on a phone's side hardly more than a few lines.
  const maxHeight = Math.min(MAX_HEIGHT, useDimensions().height / 2);
  return (
    <ThemedTextInput
      multiline
      returnKeyType="default"
      keyboardType="twitter"
      submitBehavior="newline"
      underlineColorAndroid="transparent"
      placeholder={i18n.t('Type_message')}
      accessibilityLabel={i18n.t('Type_message')}
      style={[sharedStyles.textRegular, styles.field, { maxHeight, backgroundColor }]}
      {...props}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    flex: 1,
    // Firefox gives a field of several lines a width that it would not go below.
    minWidth: 0,
    minHeight: 40,
    fontSize: 16,
    lineHeight: 22,
    paddingHorizontal: 12,
    paddingTop: 9,
    paddingBottom: 9,
    borderRadius: 4,
    // The caret shows the focus; a ring would flash with every message.
    outlineStyle: 'solid',
    outlineColor: 'transparent',
    textAlignVertical: 'center',
  },
});
