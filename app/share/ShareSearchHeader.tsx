/*
 * A text field that takes the focus as soon as it appears and reports each change to its owner.
 */
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors, useTheme } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedTextInput } from '@/ui/ThemedTextInput';

/** Finds a room by its name, in the place of the window's title. */
export function ShareSearchHeader({ onChangeText }: { onChangeText: (text: string) => void }) {
  const { theme } = useTheme();
  const { headerTintColor } = useColors();
  // The field is given no value, so it keeps its own text and starts empty whenever it is mounted.
  // Only the light theme overrides the input's own colour.
  return (
    <ThemedTextInput
      autoFocus
      placeholder={i18n.t('Search')}
      onChangeText={onChangeText}
      style={[sharedStyles.textRegular, styles.input, theme === 'light' && { color: headerTintColor }]}
      testID="share-list-search-field"
    />
  );
}

const styles = StyleSheet.create({
  input: { flex: 1, fontSize: 20, paddingVertical: 0, outlineStyle: 'solid', outlineWidth: 0 },
});
