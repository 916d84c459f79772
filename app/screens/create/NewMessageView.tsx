/*
 * Shows one list of people to talk to, below a header with the search box and the buttons that
 * begin something with several people. The rows are the people found for the typed text or, while
 * there are none, the recent direct conversations read once from the local database. Pressing a
 * row returns to the room list and opens the room. The buttons lead to a member picker first,
 * except the one for a discussion, which goes straight to its form.
 */
import { Q } from '@nozbe/watermelondb';
import { useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';

import { SubscriptionRecord } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { events, logError, logEvent } from '@/lib/log';
import { getRoomAvatar, getRoomTitle, isGroupChat, type RoomNaming } from '@/lib/rooms';
import { compareServerVersion, methods } from '@/lib/serverVersion';
import { NavigationService } from '@/navigation/NavigationService';
import { UserItem } from '@/screens/shared/UserItem';
import { useAppDispatch, useAppSelector } from '@/store';
import { createChannelRequest } from '@/store/actions/createChannel';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { goRoom } from '@/sync/rooms/goRoom';
import { findUsername, type SearchResult } from '@/sync/rooms/search';
import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { listPersistTaps } from '@/ui/listPersistTaps';
import { SearchBox } from '@/ui/SearchBox';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { Touchable } from '@/ui/Touchable';

import { usePeopleSearch } from '../room-info/usePeopleSearch';
import { startChannel } from './startChannel';

/** More nobody scrolls through: whoever is further down is searched for. */
const MAX_RECENT = 50;

/**
 * Rows come either from the database or from a search. Both carry the `rid` that the list uses as
 * its key.
 */
type Entry = SubscriptionRecord | SearchResult;

/** The latest conversations as they were when the screen opened, so that none moves away under a finger. */
function useRecent() {
  // Until the query has answered the list is empty, and so it stays if the query fails or there is
  // no context.
  const [recent, setRecent] = useState<SubscriptionRecord[]>([]);
  // A single fetch instead of an observed query keeps the order fixed while the screen is open.
  // Only rooms of type `d` are taken, latest update first, 50 at most.
  useEffect(() => {
    getContext()
      ?.database.get('subscriptions')
      .query(Q.where('t', 'd'), Q.sortBy('room_updated_at', Q.desc), Q.take(MAX_RECENT))
      .fetch()
      .then(setRecent)
      .catch(logError);
  }, []);
  return recent;
}

/**
 * The testID is just the ending: "create-team" becomes "new-message-view-create-team".
 */
type StartProps = { title: TextKey; icon: GlyphName; onPress: () => void; testID: string };

function Start({ title, icon, onPress, testID }: StartProps) {
  const { backgroundColor, bannerBackground, tintColor } = useColors();
  return (
    <>
      <Touchable
        onPress={onPress}
        style={[styles.start, { backgroundColor }]}
        pressedStyle={{ backgroundColor: bannerBackground }}
        testID={`new-message-view-${testID}`}
      >
        <CustomIcon name={icon} size={24} color={tintColor} />
        <Text style={[sharedStyles.textRegular, styles.startText, { color: tintColor }]}>
          {i18n.t(title)}
        </Text>
      </Touchable>
      <List.Separator />
    </>
  );
}

/** What can be begun with several people. */
function Starts() {
  const dispatch = useAppDispatch();
  const version = useAppSelector((state) => state.server.version);
  // The setting may be absent or no number. `Number` then gives NaN, which `||` turns into 1, as
  // it does a 0. The button for a group chat needs more than 2, so it is hidden in these cases,
  // while a setting of "5" shows it and lets the picker take 5.
  const maxUsers = useAppSelector((state) => Number(state.settings.DirectMesssage_maxUsers) || 1);

  const startGroupChat = () => {
    logEvent(events.NEW_MSG_CREATE_GROUP_CHAT);
    NavigationService.navigate('SelectedUsersViewCreateChannel', {
      // This runs when the picker is done, not when it opens. The request only says that a group
      // is wanted and names no members itself.
      nextAction: () => dispatch(createChannelRequest({ group: true })),
      buttonText: i18n.t('Create'),
      maxUsers,
    });
  };

  return (
    <>
      <Start
        title="Create_Channel"
        icon="channel-public"
        onPress={() => {
          logEvent(events.NEW_MSG_CREATE_CHANNEL);
          // No parameters means an ordinary channel. The picker is named because `startChannel`
          // would otherwise open `SelectedUsersView`.
          startChannel(undefined, 'SelectedUsersViewCreateChannel');
        }}
        testID="create-channel"
      />
      {compareServerVersion(version, '3.13.0', methods.greaterThanOrEqualTo) && (
        <Start
          title="Create_Team"
          icon="teams"
          onPress={() => {
            logEvent(events.NEW_MSG_CREATE_TEAM);
            // `isTeam` is not for the picker: it is handed to `CreateChannelView` once the members
            // have been chosen.
            startChannel({ isTeam: true }, 'SelectedUsersViewCreateChannel');
          }}
          testID="create-team"
        />
      )}
      {maxUsers > 2 && (
        <Start
          title="Create_Direct_Messages"
          icon="message"
          onPress={startGroupChat}
          testID="create-direct-message"
        />
      )}
      <Start
        title="Create_Discussion"
        icon="discussions"
        onPress={() => {
          logEvent(events.NEW_MSG_CREATE_DISCUSSION);
          NavigationService.navigate('CreateDiscussionView');
        }}
        testID="create-discussion"
      />
    </>
  );
}

function Conversation({ item }: { item: Entry }) {
  const settings = useAppSelector((state) => state.settings);
  const ownName = useAppSelector((state) => getUserSelector(state).username);
  // Only the type changes here. Seen as `RoomNaming`, either kind of entry can be asked for
  // `usernames`, which the union does not offer directly.
  const room: RoomNaming = item;
  // A group has no single username to show, so it gets the room's avatar and a member count. A
  // conversation with one person gets that person's username and no subtitle.
  const isGroup = isGroupChat(room);
  return (
    <UserItem
      name={getRoomTitle(item, settings, ownName)}
      username={isGroup ? getRoomAvatar(item) : findUsername(item)}
      subtitle={isGroup ? i18n.t('N_users', { n: room.usernames?.length }) : undefined}
      onPress={() => open(item)}
      testID={`new-message-view-item-${item.name}`}
    />
  );
}

function open(item: Entry) {
  logEvent(events.NEW_MSG_CHAT_WITH_USER);
  // Before a conversation has been begun on the server, so that nobody presses a second time.
  NavigationService.navigate('RoomsListView');
  // The opening is not awaited, because the screen has already been left by then.
  void goRoom({ item });
}

/** Where a new conversation starts: with someone known, with someone found, or with several. */
export function NewMessageView() {
  const { backgroundColor } = useColors();
  const [text, setText] = useState('');
  const recent = useRecent();
  const { people, isComplete, failure } = usePeopleSearch(text);
  // Found people replace the recent ones entirely; the two are never mixed. A search that finds
  // nobody falls back to the recent conversations, so the "no results" line in the header can
  // stand above a filled list.
  const entries: Entry[] = people.length ? people : recent;

  // The header is passed as an element. An inline function would be a new component type on each
  // render, and React would mount the search box anew, losing its text and focus while the user
  // types.
  return (
    <ThemedSafeAreaView testID="new-message-view">
      <ThemedStatusBar />
      <FlatList
        data={entries}
        keyExtractor={({ rid }) => rid}
        renderItem={({ item }) => (
          <View style={{ backgroundColor }}>
            <Conversation item={item} />
          </View>
        )}
        ItemSeparatorComponent={List.Separator}
        ListHeaderComponent={
          <>
            <SearchBox onChangeText={setText} testID="new-message-view-search" />
            <Starts />
            {isComplete && !people.length && <List.Info info="No_results_found" />}
            {failure && <List.Info info={failure} translateInfo={false} />}
            <View style={styles.gap} />
            {entries.length > 0 && <List.Separator />}
          </>
        }
        ListFooterComponent={entries.length ? List.Separator : null}
        {...listPersistTaps}
      />
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  start: {
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    paddingHorizontal: 18,
    outlineOffset: -2,
  },
  startText: { fontSize: 17 },
  gap: { height: 16 },
});
