/*
 * Draws a header button that opens the thread list of the given room and lays a small unread badge
 * over its icon. The spoken label, the badge and the press all read the same room object.
 */
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import type { KnownRoom } from '@/screens/room-info/types';
import { sayUnread } from '@/screens/shared/sayUnread';
import { UnreadCountBadge } from '@/screens/shared/UnreadCountBadge';
import * as HeaderButton from '@/ui/HeaderButton';

/** Leads to the room's threads, and tells in how many of them something is unread. */
export function ThreadsButton({ room }: { room: KnownRoom }) {
  const { rid, t, tunread, tunreadUser, tunreadGroup } = room;
  // An empty result of sayUnread is filtered out, so the label is then just the word for threads,
  // with no trailing comma.
  return (
    <HeaderButton.Item
      iconName="threads"
      accessibilityLabel={[i18n.t('Threads'), sayUnread(tunread?.length ?? 0)].filter(Boolean).join(', ')}
      onPress={() => {
        // Without a room id there is no list to open, so neither the event is logged nor the
        // screen changed.
        if (!rid) return;
        logEvent(events.ROOM_GO_THREADS);
        NavigationService.navigate('ThreadMessagesView', { rid, t });
      }}
      badge={() => (
        <UnreadCountBadge
          small
          tunread={tunread}
          tunreadUser={tunreadUser}
          tunreadGroup={tunreadGroup}
          style={styles.badge}
        />
      )}
      testID="room-view-header-threads"
    />
  );
}

const styles = StyleSheet.create({ badge: { position: 'absolute', top: -6, start: 12 } });
