import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { isBlocked } from '@/lib/rooms';
import { useReadOnly } from '@/screens/room/isReadOnly';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { ShareViewHeader } from './ShareViewHeader';
import type { ShareParams, ShareRoom } from './types';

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

/** Why nothing can be sent to a room, by a text's key. */
export function useRefusal(room: ShareRoom) {
  const isReadOnly = useReadOnly(room);
  if (isBlocked(room)) return 'This_room_is_blocked';
  return isReadOnly ? 'This_room_is_read_only' : undefined;
}

/** Around what is about to be sent. Where that can't be, it says why. */
export function ShareFrame({ room, children }: { room: ShareRoom; children: ReactNode }) {
  const { backgroundColor, titleText, previewBackground } = useColors();
  const refusal = useRefusal(room);
  return (
    <View style={[styles.screen, { backgroundColor }]} testID="share-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor={previewBackground} />
      {refusal ? (
        <View style={styles.notice}>
          <Text style={[sharedStyles.textBold, styles.noticeText, { color: titleText }]}>
            {i18n.t(refusal)}
          </Text>
        </View>
      ) : (
        children
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  notice: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  noticeText: { fontSize: 18, textAlign: 'center' },
});
