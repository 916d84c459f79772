/*
 * Fills the screen with the themed background and, while the store holds a text in `app.text`,
 * centres a spinner above that text and a translated request to wait.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

export function AuthLoading() {
  // Undefined and empty text are treated alike: neither spinner nor words appear, just the
  // background and status bar.
  const text = useAppSelector((state) => state.app.text);
  const colors = useColors();

  return (
    <View style={[styles.container, { backgroundColor: colors.backgroundColor }]}>
      <ThemedStatusBar />
      {text ? (
        <>
          <ActivityIndicator color={colors.auxiliaryText} size="large" />
          <Text style={[sharedStyles.textRegular, styles.text, { color: colors.bodyText }]}>
            {`${text}\n${i18n.t('Please_wait')}`}
          </Text>
        </>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { fontSize: 16, paddingTop: 10, textAlign: 'center' },
});
