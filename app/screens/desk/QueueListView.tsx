/*
 * Lists the agent's open conversations above the visitors still waiting, and opens the room of the
 * row that is pressed. The conversations come from the local database, the queue from the store,
 * which `inquiryRequest` asks to be loaded when the screen gets the focus. The footer tells what
 * the rows can't: that nobody waits, that loading failed, or that the agent is not available.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { SectionList } from 'react-native';

import { SubscriptionRecord } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { errorText } from '@/lib/errorText';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { type RoomItem, RoomsListItem } from '@/screens/rooms-list/RoomsListItem';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAppDispatch, useAppSelector } from '@/store';
import { inquiryRequest } from '@/store/actions/inquiry';
import { getInquiryQueueSelector, getUserSelector, isOmnichannelStatusAvailable } from '@/store/selectors';
import type { Inquiry } from '@/store/types';
import { goRoom } from '@/sync/rooms/goRoom';
import * as List from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { becomeAvailable } from './askToBeAvailable';
import { useOwnConversations } from './useOwnConversations';

/**
 * Only rows from the queue carry `v`, the visitor; it is optional so that both kinds fit one list.
 */
type Item = RoomItem & Pick<Partial<Inquiry>, 'v'>;

/** The room stands above the rooms list, so that the way back leads there. */
function openRoom(item: Item) {
  logEvent(events.QL_GO_ROOM);
  NavigationService.navigate('RoomsListView');
  // The visitor of a queued row is passed on under the name `visitor`, beside the original `v`. A
  // conversation without `v` goes through unchanged.
  void goRoom({ item: item.v ? { ...item, visitor: item.v } : item });
}

/**
 * Kept as a component of its own because it reads the setting with a hook, which `renderItem`
 * could not do.
 */
function Row({ item }: { item: Item }) {
  const keepsLastMessage = useAppSelector(({ settings }) => Boolean(settings.Store_Last_Message));
  // Of those who wait only the name is known.
  const showLastMessage = keepsLastMessage && item instanceof SubscriptionRecord;
  return <RoomsListItem item={item} onPress={openRoom} showLastMessage={showLastMessage} />;
}

/** The visitors who wait for an agent, and the conversations that the agent has taken. */
export function QueueListView() {
  const dispatch = useAppDispatch();
  const isAvailable = useAppSelector((state) => isOmnichannelStatusAvailable(getUserSelector(state)));
  const queued = useAppSelector(getInquiryQueueSelector);
  const own = useOwnConversations();

  // Runs on each focus, and again when `isAvailable` changes while the screen is in front, so an
  // agent who has just become available gets the queue without leaving. The `useCallback` is
  // needed: a new function on each render would run the effect each time.
  useFocusEffect(
    useCallback(() => {
      // The last try may have failed.
      if (isAvailable) dispatch(inquiryRequest());
    }, [dispatch, isAvailable]),
  );

  // Empty sections are dropped. With no own conversations and three visitors waiting, one section
  // remains, and it is shown without a header.
  const sections: { title: TextKey; data: Item[] }[] = [
    { title: 'Open_Livechats' as const, data: own },
    { title: 'Queued_chats' as const, data: queued },
  ].filter(({ data }) => data.length);

  // The footer depends on availability first: an unavailable agent sees the offer to begin even
  // below own conversations. An available one sees a footer only when the queue is empty.
  return (
    <ThemedSafeAreaView testID="queue-list-view">
      <ThemedStatusBar />
      <SectionList
        sections={sections}
        keyExtractor={({ rid }) => rid}
        renderItem={({ item }) => <Row item={item} />}
        // Of those who wait the screen's own title tells.
        renderSectionHeader={({ section }) => (own.length ? <List.Header title={section.title} /> : null)}
        stickySectionHeadersEnabled={false}
        ListFooterComponent={isAvailable ? queued.length ? null : <NobodyWaiting /> : <Unavailable />}
      />
    </ThemedSafeAreaView>
  );
}

/** An empty queue, unless it is just not known. */
function NobodyWaiting() {
  const dispatch = useAppDispatch();
  const error = useAppSelector(({ inquiry }) => inquiry.error);
  // An empty queue after an error proves nothing, so the failure is shown with a retry that
  // dispatches the same request as the focus effect.
  return error instanceof Error ? (
    <FirstLoad failure={errorText(error)} onRetry={() => dispatch(inquiryRequest())} />
  ) : (
    <Notice icon="omnichannel" title={i18n.t('No_visitors_waiting')} />
  );
}

/**
 * Calls `becomeAvailable` directly, since the notice has already put the question that
 * `askToBeAvailable` would ask.
 */
const Unavailable = () => (
  <Notice
    icon="omnichannel"
    title={i18n.t('Omnichannel_enable_alert')}
    action={i18n.t('Yes')}
    onPress={() => void becomeAvailable()}
  />
);
