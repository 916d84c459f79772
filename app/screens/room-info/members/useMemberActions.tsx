/*
 * Builds the options of a member's action sheet and carries out what is picked. The hook answers
 * an opener, which notes whether the member is muted or ignored and which roles they hold; labels
 * and the direction of each toggle both follow from that moment. Ignoring, muting, role changes
 * and removal from a room go through `run`, which is also handed on to the removal from a team.
 * Muting and removal from a room ask for confirmation first, and both removals check that the room
 * has not been converted since the sheet opened.
 */
import { useRef } from 'react';

import type { RoomType, ServerUser } from '@/client/operations/types';
import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { getRoomTitle, getSenderName } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext, isCurrent } from '@/sync/context';
import { goRoom } from '@/sync/rooms/goRoom';
import { type ActionSheetOption, useActionSheet } from '@/ui/ActionSheet';

import type { KnownRoom } from '../types';
import { watchKind } from '../watchKind';
import { removeFromTeam, type Run } from './removeFromTeam';
import { ROLES } from './roles';

type Situation = {
  rid: string;
  /**
   * Read again after the sheet has opened, so a conversion is noticed only if this same object is
   * changed in place.
   */
  room: KnownRoom;
  may: (permission: string) => boolean;
  /** Of every member who holds any. */
  roles: Record<string, string[]>;
  reloadRoles: () => void;
  /** Takes a member out of the list. */
  drop: (member: ServerUser) => void;
};

/** Answers what opens the sheet with all that can be done with a member. */
export function useMemberActions(situation: Situation) {
  const { rid, room, may, roles, reloadRoles, drop } = situation;
  const { showActionSheet } = useActionSheet();
  const settings = useAppSelector((state) => state.settings);
  const self = useAppSelector(getUserSelector);
  // Keys of the actions still under way, such as `mute u1`. A ref shows a second press the first
  // one's key at once, where state would wait for the next render.
  const underWay = useRef(new Set<string>());

  const title = getRoomTitle(room, settings, self.username);
  /** Asked for as late as it is used: an owner may have made the room private or public since the options came up. */
  const getType = () => room.t as RoomType;

  // Does nothing if the same action for the same member is still going. Muting u1 twice sends one
  // call, while ignoring u1 meanwhile goes through under its own key. What `act` resolves to
  // becomes the toast; an empty answer shows none.
  const run: Run = async (key, act) => {
    // Kept for comparison later: once this context is no longer the current one, neither success
    // nor failure is told.
    const context = getContext();
    if (!context || underWay.current.has(key)) return;
    underWay.current.add(key);
    try {
      const message = await act(context);
      if (message && isCurrent(context)) AppEventEmitter.emit('Toast', { message });
    } catch (error) {
      if (isCurrent(context)) showFailure(error);
    } finally {
      // Has to happen after a failure too, or the action could not be tried again while the hook
      // stays mounted.
      underWay.current.delete(key);
    }
  };

  return (member: ServerUser) => {
    const { _id: userId, username } = member;
    const shownName = member.name || username;
    // Remembers the kind of room as the sheet opens; the answer is asked for only when a removal
    // is about to start.
    const isSame = watchKind(room);
    // Muted members are listed by username, ignored ones by id, so the two lookups must not be
    // made alike.
    const isMuted = room.muted?.includes(username) ?? false;
    const isIgnored = room.ignored?.includes(userId) ?? false;

    const talk = () => {
      NavigationService.navigate('RoomsListView');
      void goRoom({ item: { _id: userId, username, fname: member.name, t: 'd', search: true } });
    };

    const ignore = () =>
      run(`ignore ${userId}`, async ({ client }) => {
        // Sends the state wanted, not a bare toggle: for a member who was ignored when the sheet
        // opened this is false, whatever has changed since.
        await client.ignoreUser({ rid, userId, ignore: !isIgnored });
        return i18n.t(isIgnored ? 'User_has_been_unignored' : 'User_has_been_ignored');
      });

    const mute = () =>
      showConfirmationAlert({
        title: shownName,
        message: i18n.t(
          isMuted ? 'The_user_will_be_able_to_type_in_roomName' : 'The_user_wont_be_able_to_type_in_roomName',
          { roomName: title },
        ),
        confirmationText: i18n.t(isMuted ? 'Unmute' : 'Mute'),
        onPress: () =>
          run(`mute ${userId}`, async ({ client }) => {
            await client.toggleMuteUserInRoom(rid, username, !isMuted);
            return i18n.t('User_has_been_key', { key: i18n.t(isMuted ? 'unmuted' : 'muted') });
          }),
      });

    const remove = () =>
      showConfirmationAlert({
        title: shownName,
        message: i18n.t('The_user_will_be_removed_from_s', { s: title }),
        confirmationText: i18n.t('Yes_remove_user'),
        onPress: () => {
          // Checked on confirmation rather than when the question appears, since a conversion can
          // also happen while the question stands.
          if (!isSame()) return;
          void run(`remove ${userId}`, async ({ client }) => {
            await client.removeUserFromRoom({ roomId: rid, t: getType(), userId });
            // Reached only when the server has agreed; a rejection skips both this and the toast.
            drop(member);
            return i18n.t('User_has_been_removed_from_s', { s: title });
          });
        },
      });

    // Each role needs a permission of its own, named `set-` followed by the role's id.
    const roleOptions = ROLES.filter(({ id }) => may(`set-${id}`)).map((role): ActionSheetOption => {
      // A member without any role has no entry, which counts as not holding it.
      const isHeld = roles[userId]?.includes(role.id) ?? false;
      const testID = `action-sheet-set-${role.id}`;
      return {
        title: i18n.t(role.title),
        icon: role.icon,
        onPress: () =>
          run(`${role.id} ${userId}`, async ({ client }) => {
            try {
              await role.set(client, { roomId: rid, t: getType(), userId }, !isHeld);
            } finally {
              // Roles are fetched anew after a failure as well, so the ticks follow the server and
              // not the attempt. The error still travels on to `run`.
              reloadRoles();
            }
            return i18n.t(isHeld ? role.taken : role.given, {
              username: getSenderName(member, settings),
              room_name: title,
            });
          }),
        box: { isTicked: isHeld, testID },
        testID,
      };
    });

    // A condition that fails leaves `false` behind, the one value filtered out at the end.
    // `teamMain` may be undefined or null, which would slip through, hence the `Boolean` around
    // it. The two removals exclude each other.
    const options: (ActionSheetOption | false)[] = [
      { title: i18n.t('Direct_message'), icon: 'message', onPress: talk },
      userId !== self.id && {
        title: i18n.t(isIgnored ? 'Unignore' : 'Ignore'),
        icon: 'ignore',
        onPress: ignore,
        testID: 'action-sheet-ignore-user',
      },
      may('mute-user') && {
        title: i18n.t(isMuted ? 'Unmute' : 'Mute'),
        icon: isMuted ? 'audio' : 'audio-disabled',
        onPress: mute,
        testID: 'action-sheet-mute-user',
      },
      ...roleOptions,
      Boolean(room.teamMain) &&
        may('edit-team-member') && {
          title: i18n.t('Remove_from_Team'),
          icon: 'logout',
          danger: true,
          onPress: () => {
            if (isSame()) void removeFromTeam({ member, rid, room, title, run, drop });
          },
          testID: 'action-sheet-remove-from-team',
        },
      !room.teamMain &&
        may('remove-user') && {
          title: i18n.t('Remove_from_room'),
          icon: 'logout',
          danger: true,
          onPress: remove,
          testID: 'action-sheet-remove-from-room',
        },
    ];
    showActionSheet({ options: options.filter((option) => option !== false), hasCancel: true });
  };
}
