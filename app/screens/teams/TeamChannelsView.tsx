/*
 * Lists the rooms of a team as the server tells them, while the local database supplies the team
 * itself. Two paged lists live side by side, one with all rooms and one with those found by the
 * search text, and the header search decides which is shown. Reloads and local changes go to both,
 * so neither falls behind the other. The stored subscriptions also tell when the user's own rooms
 * come or go, and when the team is no longer there and the screen has to be left.
 */
import { Q } from '@nozbe/watermelondb';
import { useIsFocused } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';

import { useQuery } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { leadAway } from '@/navigation/leadAway';
import type { ScreenProps } from '@/navigation/types';
import { watchKind } from '@/screens/room-info/watchKind';
import { ROW_HEIGHT, RoomsListItem } from '@/screens/rooms-list/RoomsListItem';
import { PagedRows } from '@/screens/shared/PagedRows';
import { useHeaderSearch } from '@/screens/shared/useHeaderSearch';
import { usePages } from '@/screens/shared/usePages';
import { useAppSelector } from '@/store';
import { getContext } from '@/sync/context';
import { goRoom } from '@/sync/rooms/goRoom';
import { getRoomSummary } from '@/sync/rooms/lookups';
import { watchScreen } from '@/sync/watchScreen';
import { useColors } from '@/theme';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { useOnePress } from '@/ui/useOnePress';

import { loadTeamRooms, type TeamRoom } from './teamRooms';
import { useTeamHeader } from './useTeamHeader';
import { useTeamRoomActions } from './useTeamRoomActions';

const PAGE = { size: 25 };
const SEARCH_PAGE = { size: 25, pause: 300 };
const logSearchEnd = () => logEvent(events.TC_CANCEL_SEARCH);
/**
 * Changes in these columns are to be reported as well, not only rows that come or go: the header
 * shows the names and the topic, and the roles decide whether a room may be added.
 */
const COLUMNS = ['name', 'fname', 'topic', 'roles'];

/** The rooms of one team. */
export function TeamChannelsView({ navigation, route }: ScreenProps<'TeamChannelsView'>) {
  const { teamId } = route.params;
  const { backgroundColor } = useColors();
  const showLastMessage = useAppSelector(({ settings }) => Boolean(settings.Store_Last_Message));
  // The initializer runs once, so the screen keeps the context it was opened with for as long as
  // it is mounted.
  const [context] = useState(getContext);
  const { team, storedRooms } = useTeam(teamId, navigation.goBack);

  const search = useHeaderSearch({ navigation, route, onEnd: logSearchEnd });
  useTeamHeader({ navigation, route, team, search });
  const { isSearching } = search;
  const filter = search.text?.trim();
  // The loader is memoized, so it stays the same function until the context or the team changes,
  // rather than being a new one on each render.
  const all = usePages(
    useMemo(() => context && loadTeamRooms(context, teamId), [context, teamId]),
    PAGE,
  );
  // There is a loader only once there is text; with an empty or blank field it is undefined.
  const found = usePages(
    useMemo(
      () => (context && filter ? loadTeamRooms(context, teamId, filter) : undefined),
      [context, teamId, filter],
    ),
    SEARCH_PAGE,
  );
  const pages = isSearching ? found : all;

  // Rooms are added and changed on the screens above; of the user's own it is known when they come or go.
  const reload = useEffectEvent(() => {
    all.reload();
    found.reload();
  });
  useEffect(() => navigation.addListener('focus', () => reload()), [navigation]);
  // Remembers the rooms last seen, so that their first arrival isn't taken for a change. Going
  // from undefined to 'a,b' reloads nothing, while going on from 'a,b' to 'a,b,c' does. The ref is
  // written only after it was compared.
  const lastStored = useRef(storedRooms);
  useEffect(() => {
    if (lastStored.current !== undefined) reload();
    lastStored.current = storedRooms;
  }, [storedRooms]);

  const open = useOnePress(async ({ rid }: TeamRoom) => {
    if (!context) return;
    logEvent(events.TC_GO_ROOM);
    const isAwaited = watchScreen();
    try {
      const item = await getRoomSummary(context, rid);
      // The summary may take a while; if the user has moved on by then, no room is pushed over
      // what they look at now.
      if (!isAwaited()) return;
      await goRoom({ item, navigationMethod: navigation.push });
    } catch (error) {
      showFailure(error);
      // The room may be gone.
      pages.reload();
    }
  });

  const { change: changeAll } = all;
  const { change: changeFound } = found;
  // An update goes to both lists, because a room may be in each of them. The callback is memoized
  // as useTeamRoomActions has it among its dependencies.
  const change = useCallback<typeof changeAll>(
    (update) => {
      changeAll(update);
      changeFound(update);
    },
    [changeAll, changeFound],
  );
  const showActions = useTeamRoomActions(context, team, change);

  // The key differs between searching and not, so switching mounts a new list instead of reusing
  // the other's scroll position. A search without text shows nothing at all, since a notice that
  // no channels were found would be untrue before anything was looked for.
  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="team-channels-view">
      <ThemedStatusBar />
      <PagedRows
        key={String(isSearching)}
        pages={pages}
        rowHeight={ROW_HEIGHT}
        renderItem={(room) => (
          <RoomsListItem
            item={room}
            onPress={open}
            onLongPress={showActions}
            showLastMessage={showLastMessage}
            autoJoin={room.teamDefault}
          />
        )}
        empty={
          isSearching && !filter ? <></> : <Notice icon="search" title={i18n.t('No_team_channels_found')} />
        }
      />
    </ThemedSafeAreaView>
  );
}

/** The team's main room as the user has it. Without one, or once it is a channel, there is nothing to see. */
function useTeam(teamId: string, leave: () => void) {
  // Finds the main room and also the user's other rooms in this team, since they share the
  // team_id.
  const { rows } = useQuery(getContext()?.database.get('subscriptions').query(Q.where('team_id', teamId)), {
    columns: COLUMNS,
  });
  const team = rows?.find(({ teamMain }) => teamMain);
  // Sorting makes the string independent of the order of the rows: 'b','a' and 'a','b' both give
  // 'a,b'. As map has made a new array, the sort leaves rows as they are.
  const storedRooms = rows
    ?.map(({ rid }) => rid)
    .sort()
    .join();
  // Undefined rows mean that the query has not answered yet, which must not count as a missing
  // team.
  const isMissing = rows !== undefined && !team;
  // What lies over the list is left in peace until the user comes back to it.
  const isFocused = useIsFocused();
  const isStillTeam = useRef<() => boolean>(undefined);
  useEffect(() => {
    // Only the first team found starts the watch, so a later record doesn't replace what the team
    // was compared with at the beginning.
    if (team) isStillTeam.current ??= watchKind(team);
  }, [team]);
  // Without a watch the team was never found while this screen was open, and only then is the
  // alert shown from here.
  const onMissing = useEffectEvent(() => {
    leadAway();
    leave();
    // A conversion is told by the check itself, and leaving or deleting the team by whatever did it.
    if (isStillTeam.current) isStillTeam.current();
    else showErrorAlert(i18n.t('Team_not_found'));
  });
  // Needs both conditions, in either order: a team that goes missing behind another screen is
  // dealt with once this one has focus again.
  useEffect(() => {
    if (isMissing && isFocused) onMissing();
  }, [isMissing, isFocused]);
  return { team, storedRooms };
}
