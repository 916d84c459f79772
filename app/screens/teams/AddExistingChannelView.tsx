/*
 * Lets the user search their channels, tick several and hand them to a team in one request. The
 * search text narrows a local database query whose rows fill the list, and a tap puts a room's rid
 * into the selection or takes it out. The selection is then queried again, and only what passes
 * that second query is sent by the header button. After success the user is taken to the team's
 * list of channels.
 */
import { Q } from '@nozbe/watermelondb';
import { useLayoutEffect, useMemo, useState } from 'react';
import { FlatList } from 'react-native';

import { holdsText, useQuery } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { errorText } from '@/lib/errorText';
import { events, logError, logEvent } from '@/lib/log';
import { getUserRoles, isGranted } from '@/lib/roles';
import { getRoomTitle } from '@/lib/rooms';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { getContext } from '@/sync/context';
import { watchScreen } from '@/sync/watchScreen';
import { animateNextTransition } from '@/ui/animateNextTransition';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { LoadingModal } from '@/ui/LoadingModal';
import { Notice } from '@/ui/Notice';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { SearchBox } from '@/ui/SearchBox';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * Limits the rows shown, not the rows read. It is applied after the permission check, so rooms
 * that drop out there don't use up places.
 */
const MOST = 50;

/** The latest of the user's channels that belong to no team and that the user may give to one. */
function useCandidates(text: string) {
  const permission = useAppSelector(({ permissions }) => permissions['add-team-channel']);
  const ownRoles = useAppSelector(({ login, share }) => getUserRoles(login.user, share.user));
  // The order matters to the cut below: with the latest first, slice keeps the rooms that were
  // updated last.
  const { rows } = useQuery(
    getContext()
      ?.database.get('subscriptions')
      .query(
        Q.where('team_id', ''),
        Q.where('t', Q.oneOf(['c', 'p'])),
        holdsText(['name', 'fname'], text.trim()),
        Q.sortBy('room_updated_at', Q.desc),
      ),
    { subject: 'candidates' },
  );
  // Permission is judged room by room, from the roles in that room together with the user's own.
  // Rows with a prid are dropped too. With 70 rows of which 60 pass, the first 50 are returned.
  // While rows is undefined the result is undefined as well, which the list tells apart from an
  // empty result.
  return rows
    ?.filter(({ prid, roles = [] }) => !prid && isGranted(permission, [...roles, ...ownRoles]))
    .slice(0, MOST);
}

/** Those of the chosen that another owner has not given to a team meanwhile. */
function useFree(selected: string[]): string[] {
  const rooms = getContext()?.database.get('subscriptions');
  // The selection holds rids and is compared with the record id, so this relies on a subscription
  // being stored under its rid.
  const { rows } = useQuery(rooms?.query(Q.where('id', Q.oneOf(selected)), Q.where('team_id', '')), {
    subject: 'chosen',
  });
  // The array keeps its identity until the rows change. The layout effect below depends on it and
  // would otherwise set the header options on every render. Until rows are there it is empty, and
  // so there is no button.
  return useMemo(() => rows?.map(({ rid }) => rid) ?? [], [rows]);
}

/** Gives channels that the user has already to a team. */
export function AddExistingChannelView({ navigation, route }: ScreenProps<'AddExistingChannelView'>) {
  const { teamId } = route.params;
  const settings = useAppSelector((state) => state.settings);
  const [text, setText] = useState('');
  // Holds rids and isn't touched by the search, so a room ticked under one text stays chosen when
  // another text hides it.
  const [selected, setSelected] = useState<string[]>([]);
  const [isAdding, setAdding] = useState(false);
  const rooms = useCandidates(text);
  const chosen = useFree(selected);

  const toggle = (rid: string) => {
    const isSelected = selected.includes(rid);
    logEvent(isSelected ? events.AEC_REMOVE_CHANNEL : events.AEC_ADD_CHANNEL);
    // Has to come before the state change, since it is the next layout change that gets animated.
    animateNextTransition();
    setSelected(isSelected ? selected.filter((other) => other !== rid) : [...selected, rid]);
  };

  // submit closes over chosen, so the header is set again whenever chosen changes; otherwise the
  // button would send an earlier selection. A layout effect does this before the screen is
  // painted.
  useLayoutEffect(() => {
    const submit = async () => {
      const client = getContext()?.client;
      if (!client) return;
      // Taken before the request and asked after it, so that a late answer doesn't pull the user
      // away from where they have gone meanwhile.
      const isAwaited = watchScreen();
      setAdding(true);
      logEvent(events.CT_ADD_ROOM_TO_TEAM);
      try {
        await client.addRoomsToTeam({ teamId, rooms: chosen });
        if (isAwaited()) NavigationService.navigate('TeamChannelsView', { teamId });
      } catch (error) {
        logEvent(events.CT_ADD_ROOM_TO_TEAM_F);
        logError(error);
        // An error without a text to show is still logged above, but raises no alert.
        const reason = errorText(error);
        if (reason) showErrorAlert(reason, i18n.t('Add_Existing_Channel'));
      } finally {
        // Runs after success and failure alike; without it a failed request would leave the
        // loading modal over the screen.
        setAdding(false);
      }
    };
    navigation.setOptions({
      headerRight: () =>
        chosen.length > 0 ? (
          <HeaderButton.Container>
            <HeaderButton.Item
              title={i18n.t('Next')}
              onPress={() => void submit()}
              testID="add-existing-channel-view-submit"
            />
          </HeaderButton.Container>
        ) : null,
    });
  }, [navigation, teamId, chosen]);

  // Three states look different here: rooms undefined shows no notice, an empty array shows one,
  // and rows bring a closing separator. The text is trimmed before it counts as a search, so
  // typing only spaces still gives the notice for having no rooms to add.
  return (
    <ThemedSafeAreaView testID="add-existing-channel-view">
      <ThemedStatusBar />
      <SearchBox
        onChangeText={setText}
        placeholder={i18n.t('Search')}
        testID="add-existing-channel-view-search"
      />
      <FlatList
        data={rooms}
        extraData={selected}
        keyExtractor={({ rid }) => rid}
        renderItem={({ item }) => (
          <List.Item
            title={getRoomTitle(item, settings)}
            translateTitle={false}
            onPress={() => toggle(item.rid)}
            left={() => <List.Icon name={item.t === 'p' ? 'channel-private' : 'channel-public'} />}
            choice={{ role: 'checkbox', checked: selected.includes(item.rid) }}
            testID={`add-existing-channel-view-item-${item.name}`}
          />
        )}
        ItemSeparatorComponent={List.Separator}
        ListFooterComponent={rooms?.length ? List.Separator : null}
        ListEmptyComponent={rooms && <NothingToAdd isSearch={text.trim() !== ''} />}
        {...scrollPersistTaps}
      />
      <LoadingModal visible={isAdding} />
    </ThemedSafeAreaView>
  );
}

const NothingToAdd = ({ isSearch }: { isSearch: boolean }) =>
  isSearch ? (
    <Notice icon="search" title={i18n.t('No_results_found')} />
  ) : (
    <Notice icon="channel-public" title={i18n.t('No_rooms_to_add')} hint={i18n.t('No_rooms_to_add_hint')} />
  );
