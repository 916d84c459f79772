/*
 * Lets the user pick people from the conversations in the database or from a search, and keeps the
 * choice in the store. Both kinds of entry are brought into one user shape, whose `name` is the
 * username and tells people apart in comparisons and list keys. The rows and the strip of chosen
 * people share one `toggle`, which adds, removes or refuses. `nextAction` gets no arguments, so
 * the caller reads the choice from the store, and has to do so before this screen unmounts and
 * resets it.
 */
import { Q } from '@nozbe/watermelondb';
import { useEffect, useLayoutEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';

import { SubscriptionRecord, useQuery } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { isGroupChat } from '@/lib/rooms';
import type { ScreenProps } from '@/navigation/types';
import { UserItem } from '@/screens/shared/UserItem';
import { useAppDispatch, useAppSelector } from '@/store';
import { addUser, removeUser, reset } from '@/store/actions/selectedUsers';
import { getUserSelector } from '@/store/selectors';
import type { SelectedUser } from '@/store/types';
import { getContext } from '@/sync/context';
import type { SearchResult } from '@/sync/rooms/search';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { listPersistTaps } from '@/ui/listPersistTaps';
import { LoadingModal } from '@/ui/LoadingModal';
import { SearchBox } from '@/ui/SearchBox';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { SelectedUsersStrip } from './SelectedUsersStrip';
import { usePeopleSearch } from './usePeopleSearch';

type Entry = SubscriptionRecord | SearchResult;

function toUser(entry: Entry): SelectedUser {
  // In a person found by the search, `name` is the display name: username `xy` with name `小雨`
  // becomes name `xy`, fname `小雨`. Other entries have the username in `name` already.
  if ('search' in entry && entry.search && 'username' in entry) {
    return { _id: entry._id, name: entry.username, fname: entry.name };
  }
  return { _id: '_id' in entry ? entry._id : undefined, name: entry.name ?? '', fname: entry.fname };
}

/** The conversations with one person, the latest first. */
function useConversations() {
  const [context] = useState(getContext);
  const { rows = [] } = useQuery(
    context?.database.get('subscriptions').query(Q.where('t', 'd'), Q.sortBy('room_updated_at', Q.desc)),
    { columns: ['room_updated_at'] },
  );
  // Group conversations share the type `d`, so the query alone can't keep them out.
  return rows.filter((room) => !isGroupChat(room));
}

/** Gathers people in the store, for whatever the caller does with them next. */
export function SelectedUsersView({ navigation, route }: ScreenProps<'SelectedUsersView'>) {
  const { nextAction, buttonText, maxUsers = 0, showButton = false } = route.params;
  // The limit counts the user too: 3 leaves room for two others. A `maxUsers` of 1 or 2 doesn't
  // limit the choice; it only takes the button away unless `showButton` is set.
  const isGroup = maxUsers > 2;
  const { backgroundColor, auxiliaryBackground } = useColors();
  const dispatch = useAppDispatch();
  const { users, loading } = useAppSelector((state) => state.selectedUsers);
  // Keeps the user as of the first render. If a later change of the profile came through, the
  // effect below would run again, and its cleanup would empty the choice.
  const [self] = useState(useAppSelector(getUserSelector));
  const [text, setText] = useState('');
  const conversations = useConversations();
  const { people, isComplete, failure } = usePeopleSearch(text);
  // The conversations stay in view as long as the search has no people to show, also under the
  // notice that nothing was found.
  const entries: Entry[] = people.length ? people : conversations;

  // The cleanup empties the choice on unmount, so that the next caller of this screen doesn't
  // start with these people.
  useEffect(() => {
    // Whoever starts a group conversation is in it.
    if (isGroup) dispatch(addUser({ _id: self.id, name: self.username ?? '', fname: self.name }));
    return () => void dispatch(reset());
  }, [dispatch, isGroup, self]);

  // Without a limit the button is there from the start. In a group one chosen person is enough,
  // and the user's own entry counts.
  const hasButton = !maxUsers || showButton || (isGroup && users.length > 0);
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () =>
        hasButton && (
          <HeaderButton.Container>
            <HeaderButton.Item
              title={buttonText ?? i18n.t('Next')}
              onPress={() => nextAction()}
              testID="selected-users-view-submit"
            />
          </HeaderButton.Container>
        ),
    });
  }, [navigation, hasButton, buttonText, nextAction]);

  const isSelected = ({ name }: SelectedUser) => users.some((user) => user.name === name);

  const toggle = (user: SelectedUser) => {
    // The strip shows the user's own entry as well, and a press there ends up here; in a group it
    // has to stay.
    if (isGroup && user.name === self.username) return;
    // Removal comes before the check of the limit, so a full group can still give somebody up:
    // with me, a and b of 3, pressing a removes a, while c brings the alert.
    if (isSelected(user)) {
      logEvent(events.SELECTED_USERS_REMOVE_USER);
      dispatch(removeUser(user));
    } else if (isGroup && users.length >= maxUsers) {
      showErrorAlert(i18n.t('Max_number_of_users_allowed_is_number', { maxUsers }), i18n.t('Oops'));
    } else {
      logEvent(events.SELECTED_USERS_ADD_USER);
      dispatch(addUser(user));
    }
  };

  return (
    <ThemedSafeAreaView testID="select-users-view">
      <ThemedStatusBar />
      <FlatList
        data={entries}
        keyExtractor={(entry) => toUser(entry).name}
        renderItem={({ item }) => {
          const user = toUser(item);
          return (
            <UserItem
              name={user.fname || user.name}
              username={user.name}
              isChosen={isSelected(user)}
              onPress={() => toggle(user)}
              testID={`select-users-view-item-${item.name}`}
            />
          );
        }}
        ItemSeparatorComponent={List.Separator}
        ListHeaderComponent={
          <>
            <SearchBox onChangeText={setText} testID="select-users-view-search" />
            <SelectedUsersStrip users={users} onPress={toggle} />
            {(failure || (isComplete && !people.length)) && (
              <View style={[styles.info, { backgroundColor: auxiliaryBackground }]}>
                <List.Info info={failure ?? i18n.t('No_results_found')} translateInfo={false} />
              </View>
            )}
          </>
        }
        style={{ backgroundColor }}
        {...listPersistTaps}
      />
      <LoadingModal visible={loading} />
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({ info: { paddingBottom: 8 } });
