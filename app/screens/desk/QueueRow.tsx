/*
 * Draws a row with the number of waiting visitors and the unread count of the agent's own
 * conversations, for users with the agent role. Both numbers follow the store and the local
 * database; nothing is requested here. Pressing the row opens the queue, unless the agent is
 * unavailable and has no conversations, in which case it asks whether to become available.
 */
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { UnreadCountBadge } from '@/screens/shared/UnreadCountBadge';
import { useAppSelector } from '@/store';
import { getInquiryQueueSelector, getUserSelector, isOmnichannelStatusAvailable } from '@/store/selectors';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { askToBeAvailable } from './askToBeAvailable';
import { useOwnConversations } from './useOwnConversations';

/** An agent's way to the visitors, above the rooms list. */
export function QueueRow() {
  // The role is checked out here so that the hooks in `Row`, among them a database query, run for
  // agents only. Missing roles count as not being an agent.
  const isAgent = useAppSelector((state) => getUserSelector(state).roles?.includes('livechat-agent'));
  return isAgent ? <Row /> : null;
}

function Row() {
  const { backgroundColor, separatorColor, titleText, auxiliaryText, tintColor } = useColors();
  const isAvailable = useAppSelector((state) => isOmnichannelStatusAvailable(getUserSelector(state)));
  // Selecting the length rather than the list spares a render when the queue changes but its size
  // doesn't.
  const known = useAppSelector((state) => getInquiryQueueSelector(state).length);
  const hasFailed = useAppSelector(({ inquiry }) => inquiry.error instanceof Error);
  // That nobody waits must not be said where it isn't known.
  const size = known || !hasFailed ? known : '…';
  const own = useOwnConversations();
  // Rooms with 2, 0 and 3 unread messages give 5; without rooms the sum is 0.
  const unread = own.reduce((sum, room) => sum + room.unread, 0);

  const open = () => {
    // Whoever takes no more visitors still has those taken before.
    if (!isAvailable && !own.length) return void askToBeAvailable();
    logEvent(events.RL_GO_QUEUE);
    NavigationService.navigate('QueueListView');
  };

  return (
    <Touchable
      onPress={open}
      accessibilityRole="button"
      accessibilityLabel={`${i18n.t('Queued_chats')} ${size}`}
      style={[styles.row, { backgroundColor, borderColor: separatorColor }]}
      testID="rooms-list-view-queue"
    >
      <CustomIcon name="omnichannel" size={20} color={isAvailable ? tintColor : auxiliaryText} />
      <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.title, { color: titleText }]}>
        {i18n.t('Queued_chats')}
      </Text>
      <UnreadCountBadge unread={unread} />
      <Text
        style={[sharedStyles.textRegular, styles.size, { color: auxiliaryText }]}
        testID="rooms-list-view-queue-size"
      >
        {size}
      </Text>
      <CustomIcon name="chevron-right" size={18} color={auxiliaryText} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    outlineOffset: -2,
  },
  title: { flex: 1, fontSize: 16, marginHorizontal: 12 },
  size: { fontSize: 16, marginStart: 10, marginEnd: 4 },
});
