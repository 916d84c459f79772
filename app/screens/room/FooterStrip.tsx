/*
 * Draws a bordered strip with a translated text and optional content below it, and the button that
 * fits there. Neither keeps state, so the owner decides the text, the content and when the button
 * shows that it is loading.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n, { type TextKey } from '@/i18n';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { sharedStyles } from '@/ui/sharedStyles';

/**
 * Children also decide the text's colour: infoText when there is something to do below it,
 * auxiliaryText when the text stands alone.
 */
type Props = { text: TextKey; testID?: string; children?: ReactNode };

/** Says in the composer's place why nobody writes here, and what to do about it. */
export function FooterStrip({ text, testID, children }: Props) {
  const { messageboxBackground, borderColor, infoText, auxiliaryText } = useColors();
  // Added to the usual 16 of bottom padding, so an inset of 34 gives 50 and the content stays
  // above the system's own bar.
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      style={[
        styles.strip,
        { backgroundColor: messageboxBackground, borderColor, paddingBottom: 16 + bottom },
      ]}
      testID={testID}
    >
      <Text style={[sharedStyles.textRegular, styles.text, { color: children ? infoText : auxiliaryText }]}>
        {i18n.t(text)}
      </Text>
      {children}
    </View>
  );
}

type EntryProps = { title: TextKey; isEntering: boolean; onPress: () => void };

/** The way into a room that the user only looks into. */
export const EntryButton = ({ title, isEntering, onPress }: EntryProps) => (
  <Button
    title={i18n.t(title)}
    type="primary"
    fontSize={14}
    loading={isEntering}
    onPress={onPress}
    style={styles.button}
    testID="room-view-join-button"
  />
);

const styles = StyleSheet.create({
  strip: { alignItems: 'center', gap: 12, paddingTop: 16, paddingHorizontal: 16, borderTopWidth: 1 },
  text: { fontSize: 16, textAlign: 'center' },
  button: { minWidth: 107, minHeight: 44, marginBottom: 0 },
});
