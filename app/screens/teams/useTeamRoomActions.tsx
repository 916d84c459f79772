/*
 * Builds the action sheet for a room in a team's list and carries out what is chosen there.
 * Permissions are asked first, and only permitted actions become options. Switching auto-join and
 * removing from the team go to the server and then, on success, to the lists through change.
 * Deleting is handed to the store instead and doesn't touch the lists from here.
 */
import { useCallback } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import type { RoomType } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { store } from '@/store';
import { deleteRoom } from '@/store/actions/room';
import { hasPermission } from '@/sync/catalogues/permissions';
import type { ServerContext } from '@/sync/context';
import { type ActionSheetOption, useActionSheet } from '@/ui/ActionSheet';

import type { TeamRoom } from './teamRooms';

/**
 * Takes a function from old rooms to new ones, not a finished array, so that several lists can
 * each apply it to their own rows.
 */
type Change = (update: (rooms: TeamRoom[]) => TeamRoom[]) => void;

async function toggleAutoJoin({ client }: ServerContext, { _id, teamDefault }: TeamRoom, change: Change) {
  logEvent(events.TC_TOGGLE_AUTOJOIN);
  try {
    // The new value is the opposite of what the row held when the sheet was opened: true sends
    // false, and a missing teamDefault sends true.
    await client.updateTeamRoom({ roomId: _id, isDefault: !teamDefault });
    // Comes after the await, so a refused request leaves the row showing what the server still
    // has. The new object makes the change visible to comparisons by identity.
    change((rooms) =>
      rooms.map((room) => (room._id === _id ? { ...room, teamDefault: !teamDefault } : room)),
    );
  } catch (error) {
    logEvent(events.TC_TOGGLE_AUTOJOIN_F);
    showFailure(error);
  }
}

async function removeFromTeam({ client }: ServerContext, teamId: string, { _id }: TeamRoom, change: Change) {
  logEvent(events.TC_DELETE_ROOM);
  try {
    await client.removeTeamRoom({ roomId: _id, teamId });
    // Reached only when the server has agreed; on failure the room stays in the list and the error
    // is shown.
    change((rooms) => rooms.filter((room) => room._id !== _id));
  } catch (error) {
    logEvent(events.TC_DELETE_ROOM_F);
    showFailure(error);
  }
}

function askToRemove(onPress: () => void) {
  showConfirmationAlert({
    title: i18n.t('Confirmation'),
    message: i18n.t('Remove_Team_Room_Warning'),
    confirmationText: i18n.t('Yes_action_it', { action: i18n.t('remove') }),
    onPress,
  });
}

/**
 * Takes t separately because the caller has already made sure that it is set, while in the room
 * itself it may be missing.
 */
function askToDelete({ rid, name }: TeamRoom, t: RoomType) {
  logEvent(events.TC_DELETE_ROOM);
  showConfirmationAlert({
    message: i18n.t('Delete_Room_Warning'),
    confirmationText: i18n.t('Yes_action_it', { action: i18n.t('delete') }),
    // A name of null is turned into undefined before it goes into the action.
    onPress: () => store.dispatch(deleteRoom('channel', { rid, t, name: name ?? undefined })),
  });
}

/** Opens what the user may do with a room of the team, if there is anything. */
export function useTeamRoomActions(
  context: ServerContext | undefined,
  team: SubscriptionRecord | undefined,
  change: Change,
) {
  const { showActionSheet } = useActionSheet();

  return useCallback(
    async (room: TeamRoom) => {
      if (!context || !team) return;
      logEvent(events.ROOM_SHOW_BOX_ACTIONS);
      // Read when the row is pressed, so the callback uses the current permissions without having
      // them as a dependency.
      const { permissions } = store.getState();
      // Editing and removing are judged in the team's main room, deleting in the room that was
      // pressed. Both checks run at once, and the answers are unpacked in the order asked. A room
      // of type 'c' is checked against delete-c, any other against delete-p.
      const [[mayEdit, mayRemove], [mayDelete]] = await Promise.all([
        hasPermission(
          context,
          [permissions['edit-team-channel'], permissions['remove-team-channel']],
          team.rid,
        ),
        hasPermission(context, [permissions[room.t === 'c' ? 'delete-c' : 'delete-p']], room.rid),
      ]);

      const options: ActionSheetOption[] = [];
      if (mayEdit) {
        options.push({
          title: i18n.t('Auto-join'),
          icon: room.t === 'p' ? 'channel-private' : 'channel-public',
          onPress: () => void toggleAutoJoin(context, room, change),
          box: { isTicked: Boolean(room.teamDefault), testID: 'auto-join' },
          testID: 'action-sheet-auto-join',
        });
      }
      if (mayRemove) {
        options.push({
          title: i18n.t('Remove_from_Team'),
          icon: 'close',
          danger: true,
          // The first press only asks for confirmation; the request is sent from the
          // confirmation's own onPress.
          onPress: () => askToRemove(() => void removeFromTeam(context, team.teamId, room, change)),
          testID: 'action-sheet-remove-from-team',
        });
      }
      // A constant keeps its checked type inside the onPress closure, which room.t would not.
      const { t } = room;
      if (mayDelete && t) {
        options.push({
          title: i18n.t('Delete'),
          icon: 'delete',
          danger: true,
          onPress: () => askToDelete(room, t),
          testID: 'action-sheet-delete',
        });
      }
      // With nothing permitted no sheet opens, so a long press then has no visible effect.
      if (options.length > 0) showActionSheet({ options });
    },
    [context, team, change, showActionSheet],
  );
}
