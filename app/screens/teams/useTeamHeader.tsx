import { useLayoutEffect } from 'react';
import { StyleSheet } from 'react-native';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { getUserRoles, isGranted } from '@/lib/roles';
import { getRoomTitle } from '@/lib/rooms';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { RoomHeader } from '@/screens/room/RoomHeader/RoomHeader';
import { useAppSelector } from '@/store';
import * as HeaderButton from '@/ui/HeaderButton';
import { SearchHeader } from '@/ui/SearchHeader';

const { navigate } = NavigationService;

type Options = ScreenProps<'TeamChannelsView'> & {
  team: SubscriptionRecord | undefined;
  isSearching: boolean;
  startSearch: () => void;
  endSearch: () => void;
  onSearch: (text: string) => void;
};

/** Names the team, or holds the field to search its rooms. */
export function useTeamHeader(options: Options) {
  const { navigation, route, team, isSearching, startSearch, endSearch, onSearch } = options;
  const { name, fname, topic, t, rid, roles = [] } = team ?? {};
  const title = useAppSelector(({ settings }) => getRoomTitle({ name, fname, t }, settings));
  const mayAdd = useAppSelector(({ permissions, login, share }) =>
    isGranted(permissions['add-team-channel'], [...roles, ...getUserRoles(login.user, share.user)]),
  );
  const { teamId } = route.params;

  useLayoutEffect(() => {
    if (!team || !rid) return;
    if (isSearching) {
      navigation.setOptions({
        headerLeft: () => (
          <HeaderButton.Container left>
            <HeaderButton.Item iconName="close" accessibilityLabel={i18n.t('Cancel')} onPress={endSearch} />
          </HeaderButton.Container>
        ),
        headerTitle: () => (
          <SearchHeader
            onChangeText={onSearch}
            onEscape={endSearch}
            testID="thread-messages-view-search-header"
          />
        ),
        headerRight: () => null,
      });
      return;
    }
    // Above another screen of a sheet, the way back stands there by itself.
    const isFirst = navigation.getState().routes[0]?.key === route.key;
    navigation.setOptions({
      headerTitleAlign: 'left',
      headerTitleContainerStyle: styles.title,
      headerRightContainerStyle: styles.end,
      headerLeft: isFirst ? () => <HeaderButton.CloseModal navigation={navigation} /> : undefined,
      headerTitle: () => (
        <RoomHeader
          title={title}
          subtitle={topic}
          type={t}
          teamMain
          onPress={() => {
            logEvent(events.TC_GO_ACTIONS);
            navigate('RoomActionsView', { rid, t, room: team });
          }}
        />
      ),
      headerRight: () => (
        <HeaderButton.Container>
          {mayAdd ? (
            <HeaderButton.Item
              iconName="create"
              accessibilityLabel={i18n.t('Add_Channel_to_Team')}
              onPress={() => navigate('AddChannelTeamView', { teamId })}
              testID="team-channels-view-create"
            />
          ) : null}
          <HeaderButton.Item
            iconName="search"
            accessibilityLabel={i18n.t('Search')}
            onPress={startSearch}
            testID="team-channels-view-search"
          />
        </HeaderButton.Container>
      ),
    });
  }, [
    navigation,
    route,
    team,
    rid,
    title,
    topic,
    t,
    mayAdd,
    teamId,
    isSearching,
    startSearch,
    endSearch,
    onSearch,
  ]);
}

const styles = StyleSheet.create({
  // The title takes all that the buttons leave.
  title: { flexGrow: 1, flexShrink: 1, flexBasis: 0, maxWidth: '100%' },
  end: { flexGrow: 0, flexBasis: 'auto' },
});
