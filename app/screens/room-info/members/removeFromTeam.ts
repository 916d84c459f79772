/*
 * Removes a member from a team in two steps, each run under its own key. The first looks up the
 * member's rooms in the team and opens a selection screen, or a plain confirmation if there are
 * none; it ends without waiting for the user. Their answer starts the second, which asks the
 * server, drops the member from the list and returns the words of success.
 */
import type { ServerUser } from '@/client/operations/types';
import i18n from '@/i18n';
import { showConfirmationAlert, showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { refusalId } from '@/platform/refusal';
import type { ServerContext } from '@/sync/context';
import { watchScreen } from '@/sync/watchScreen';

import { findTeamRooms } from '../findTeamRooms';
import type { KnownRoom, SelectListItem } from '../types';

/** Does a piece of work once at a time, and tells its success in the words that it answers. */
export type Run = (
  key: string,
  act: (context: ServerContext) => Promise<string | undefined>,
) => Promise<void>;

type Removal = {
  member: ServerUser;
  /** The team's main room. */
  rid: string;
  room: KnownRoom;
  title: string;
  run: Run;
  drop: (member: ServerUser) => void;
};

function explain(error: unknown): string {
  const id = refusalId(error);
  // The refusal's id is tried as a translation key. An unknown one gives the empty default, and
  // the general sentence is used instead.
  const reason = id && i18n.t(id, { defaultValue: '' });
  return reason || i18n.t('There_was_an_error_while_action', { action: i18n.t('removing_team') });
}

/** Takes someone out of a team, and out of those of its rooms that the user chooses. */
export function removeFromTeam({ member, rid, room, title, run, drop }: Removal) {
  const { _id: userId, username } = member;
  const { teamId = '', name = '' } = room;
  const shownName = member.name || username;

  // After the plain confirmation rooms is undefined. An empty array still counts as coming from
  // the selection, so the way back to the members is taken then too.
  const remove = (rooms?: string[]) =>
    run(`remove ${userId}`, async ({ client }) => {
      // Watching starts before the request, so that a user who has moved on meanwhile is not
      // pulled back.
      const isAwaited = watchScreen();
      try {
        await client.removeTeamMember({ teamId, teamName: name, userId, rooms });
      } catch (error) {
        logError(error);
        if (!isCancelled(error)) showErrorAlert(explain(error), i18n.t('Cannot_remove'));
        // No words of success are answered, as the failure has been dealt with here.
        return undefined;
      }
      drop(member);
      // Back from choosing.
      if (rooms && isAwaited()) NavigationService.navigate('RoomMembersView', { rid, room });
      return i18n.t('User_has_been_removed_from_s', { s: title });
    });

  return run(`rooms ${userId}`, async (context) => {
    const isAwaited = watchScreen();
    // A failed lookup counts as no rooms: the member can still be removed from the team, but no
    // rooms are offered or sent.
    const rooms = await findTeamRooms(context, teamId, userId).catch((error): SelectListItem[] => {
      logError(error);
      return [];
    });
    if (!isAwaited()) return undefined;
    if (rooms.length) {
      NavigationService.navigate('SelectListView', {
        title: 'Remove_Member',
        name: shownName,
        infoText: 'Remove_User_Team_Channels',
        data: rooms,
        nextAction: remove,
        showAlert: () => showErrorAlert(i18n.t('Last_owner_team_room'), i18n.t('Cannot_remove')),
      });
    } else {
      showConfirmationAlert({
        title: shownName,
        message: i18n.t('Removing_user_from_this_team', { user: username }),
        confirmationText: i18n.t('Yes_action_it', { action: i18n.t('remove') }),
        // Called without arguments, so that nothing from the alert is taken for a list of rooms.
        onPress: () => remove(),
      });
    }
    return undefined;
  });
}
