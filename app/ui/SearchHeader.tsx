import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import { sharedStyles } from './sharedStyles';
import { ThemedTextInput } from './ThemedTextInput';

type Props = {
  onChangeText: (text: string) => void;
  placeholder?: string;
  fontSize?: number;
  testID: string;
};

/** The search field that takes the place of a header's title. */
export function SearchHeader({ placeholder = i18n.t('Search'), fontSize = 16, ...props }: Props) {
  const { searchboxBackground } = useColors();
  return (
    <View style={styles.slot}>
      <ThemedTextInput
        autoFocus
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        placeholder={placeholder}
        style={[sharedStyles.textSemibold, styles.input, { backgroundColor: searchboxBackground, fontSize }]}
        {...props}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  slot: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  input: {
    flex: 1,
    // A browser's field has a width of its own, below which it does not shrink.
    minWidth: 0,
    marginEnd: 15,
    height: 36,
    borderRadius: 10,
    paddingHorizontal: 12,
    paddingVertical: 0,
  },
});
