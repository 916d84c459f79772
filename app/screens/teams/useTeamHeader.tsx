/*
 * Sets the header of a team's screen, which has two forms. While searching it is the one that
 * useHeaderSearch supplies; otherwise it shows the team's title and topic, with buttons to add a
 * channel and to search. The team comes from the caller and may be undefined, in which case the
 * header is left as it was.
 */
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
import type { useHeaderSearch } from '@/screens/shared/useHeaderSearch';
import { useAppSelector } from '@/store';
import * as HeaderButton from '@/ui/HeaderButton';

const { navigate } = NavigationService;

type Options = ScreenProps<'TeamChannelsView'> & {
  team: SubscriptionRecord | undefined;
  search: ReturnType<typeof useHeaderSearch>;
};

/** Names the team, or holds the field to search its rooms. */
export function useTeamHeader({ navigation, route, team, search }: Options) {
  // The fallbacks let the hooks below run in the same order whether or not there is a team yet.
  const { name, fname, topic, t, rid, roles = [] } = team ?? {};
  const title = useAppSelector(({ settings }) => getRoomTitle({ name, fname, t }, settings));
  // Joins the roles held in the team's main room with the user's own. The selector returns a plain
  // boolean, so other changes in the store don't cause a render as long as the answer stays the
  // same.
  const mayAdd = useAppSelector(({ permissions, login, share }) =>
    isGranted(permissions['add-team-channel'], [...roles, ...getUserRoles(login.user, share.user)]),
  );
  const { teamId } = route.params;
  const { isSearching, start, header } = search;

  // A database record can keep its identity while its fields change, so title, topic and t are
  // listed next to team. With team alone, a renamed team could keep its old title here.
  useLayoutEffect(() => {
    if (!team || !rid) return;
    if (isSearching) {
      navigation.setOptions(header);
      return;
    }
    // The search's options are spread first and the ones named here win. Options are merged into
    // those already set, so whatever the search header had put in these places must be replaced by
    // name.
    navigation.setOptions({
      ...header,
      headerTitleAlign: 'left',
      headerTitleContainerStyle: styles.title,
      headerRightContainerStyle: styles.end,
      // Pressing the title opens the team's actions with the record held by this closure, which
      // the effect renews when the team changes.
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
      // The add button depends on the permission, while the search button is there for everybody.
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
            onPress={() => {
              logEvent(events.TC_SEARCH);
              start();
            }}
            testID="team-channels-view-search"
          />
        </HeaderButton.Container>
      ),
    });
  }, [navigation, team, rid, title, topic, t, mayAdd, teamId, isSearching, start, header]);
}

/**
 * Both containers are sized together: the title may grow and shrink from nothing, and the buttons
 * keep their own width.
 */
const styles = StyleSheet.create({
  // The title takes all that the buttons leave.
  title: { flexGrow: 1, flexShrink: 1, flexBasis: 0, maxWidth: '100%' },
  end: { flexGrow: 0, flexBasis: 'auto' },
});
