/*
 * Shows the members of a room in a list that loads by pages, can be searched and switches between
 * those online and all. The list comes from useMembers, and useMembershipNews gets its reload so
 * that news about the room can refresh it. Roles are loaded beside it by useRoomRoles and go, with
 * the permissions, into useMemberActions, which supplies what happens when a member is pressed.
 */
import { useLayoutEffect, useState } from 'react';

import type { RoomType } from '@/client/operations/types';
import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { PagedRows } from '@/screens/shared/PagedRows';
import { ROW_HEIGHT, UserItem } from '@/screens/shared/UserItem';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import { Notice } from '@/ui/Notice';
import { SearchBox } from '@/ui/SearchBox';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { useMemberActions } from './members/useMemberActions';
import { useMembers } from './members/useMembers';
import { useMembershipNews } from './members/useMembershipNews';
import { useRoomRoles } from './members/useRoomRoles';
import { usePermissions, useStoredRoom } from './storedRoom';

/** Any of them makes it worth knowing who holds which role. */
const PERMISSIONS = ['mute-user', 'set-leader', 'set-owner', 'set-moderator', 'remove-user'];
/**
 * These count only in the main room of a team; elsewhere they are not asked for.
 */
const TEAM_PERMISSIONS = ['edit-team-member', 'view-all-team-channels', 'view-all-teams'];

/** Those who are online in a room, or all its members, and what can be done with each. */
export function RoomMembersView({ navigation, route }: ScreenProps<'RoomMembersView'>) {
  const { rid } = route.params;
  const { backgroundColor, separatorColor } = useColors();
  const [allUsers, setAllUsers] = useState(false);
  const { pages, members, onChangeText } = useMembers(rid, allUsers);
  useMembershipNews(rid, pages.reload);

  const { room: stored } = useStoredRoom(rid);
  // Without a stored record or a room in the parameters an empty object stands in, so the fields
  // read below are undefined instead of failing.
  const room = stored ?? route.params.room ?? {};
  const may = usePermissions(stored);
  // A single permission is enough. The result is passed to useRoomRoles, so someone who holds none
  // of them is marked as having no use for the roles.
  const isManager = [...PERMISSIONS, ...(room.teamMain ? TEAM_PERMISSIONS : [])].some(may);
  const { roles, reload } = useRoomRoles(rid, room.t as RoomType | undefined, isManager);

  const showActions = useMemberActions({
    rid,
    room,
    may,
    roles,
    reloadRoles: reload,
    // Takes the member out of the items already loaded, by ID, so the row can go without loading
    // the list again and losing the place in it.
    drop: (member) => pages.change((items) => items.filter(({ _id }) => _id !== member._id)),
  });

  // The button is built anew whenever allUsers changes, because its title and its handler both
  // hold the value of one render. At first allUsers is false, the title is 'All', and a press sets
  // it to true; then the title becomes 'Online' and the next press leads back. Without allUsers
  // among the dependencies the button would stay at its first state.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () => (
        <HeaderButton.Container>
          <HeaderButton.Item
            // The list that a press brings.
            title={i18n.t(allUsers ? 'Online' : 'All')}
            onPress={() => setAllUsers(!allUsers)}
            testID="room-members-view-toggle-status"
          />
        </HeaderButton.Container>
      ),
    });
  }, [navigation, allUsers]);

  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="room-members-view">
      <ThemedStatusBar />
      <SearchBox onChangeText={onChangeText} testID="room-members-view-search" />
      <PagedRows
        pages={pages}
        items={members}
        rowHeight={ROW_HEIGHT}
        renderItem={(member) => (
          <UserItem
            name={member.name || member.username}
            username={member.username}
            onPress={() => showActions(member)}
            style={[sharedStyles.separatorBottom, { borderColor: separatorColor }]}
            testID={`room-members-view-item-${member.username}`}
          />
        )}
        empty={<Notice icon="search" title={i18n.t('No_results_found')} />}
      />
    </ThemedSafeAreaView>
  );
}
