import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { ShareViewHeader } from './ShareViewHeader';
import type { ShareParams } from './types';

function HeaderBackground() {
  const { previewBackground } = useColors();
  return <View style={[StyleSheet.absoluteFill, { backgroundColor: previewBackground }]} />;
}

/** The dark header of a preview, which says where things go. */
export const shareHeader = (to: Pick<ShareParams, 'room' | 'thread'>): StackNavigationOptions => ({
  headerTitleAlign: 'left',
  headerTitle: () => <ShareViewHeader {...to} />,
  headerBackground: () => <HeaderBackground />,
});

/**
 * Around what is about to be sent. Where that can't be, it says why, for as long as it is so: what was chosen and written
 * stays.
 */
export function ShareFrame({ refusal, children }: { refusal: string | undefined; children: ReactNode }) {
  const { backgroundColor, titleText, previewBackground } = useColors();
  return (
    <View style={[styles.screen, { backgroundColor }]} testID="share-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor={previewBackground} />
      {refusal && (
        <View style={styles.notice} accessibilityLiveRegion="polite">
          <Text style={[sharedStyles.textBold, styles.noticeText, { color: titleText }]}>{refusal}</Text>
        </View>
      )}
      <View style={refusal ? styles.hidden : styles.screen}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  hidden: { display: 'none' },
  notice: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  noticeText: { fontSize: 18, textAlign: 'center' },
});
