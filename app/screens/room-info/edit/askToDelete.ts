/*
 * Asks before a room or a team is deleted, and dispatches the deletion once the user confirms. A
 * room takes a single question. For a team, its rooms that the user may delete are looked up
 * first; if there are some, a selection screen comes before the same question and passes the
 * choice to it. Both ways take a check from watchKind before asking and consult it again on
 * confirmation, since the room may change while the question is open.
 */
import { Q } from '@nozbe/watermelondb';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showConfirmationAlert, showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { store } from '@/store';
import { deleteRoom } from '@/store/actions/room';
import { hasPermission } from '@/sync/catalogues/permissions';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';

import { watchKind } from '../watchKind';

const confirmationText = () => i18n.t('Yes_action_it', { action: i18n.t('delete') });

/**
 * Takes the values out of the database record, so that the action carries a plain object.
 */
const plain = ({ rid, t, name, teamId }: SubscriptionRecord) => ({ rid, t, name, teamId });

export function askToDeleteRoom(room: SubscriptionRecord) {
  const isSame = watchKind(room);
  showConfirmationAlert({
    message: i18n.t('Delete_Room_Warning'),
    confirmationText: confirmationText(),
    onPress: () => {
      if (isSame()) store.dispatch(deleteRoom('channel', plain(room)));
    },
  });
}

/** The rooms of a team that the user belongs to and may delete. */
async function findDeletable(context: ServerContext, teamId: string) {
  // The team's main room is left out, so it is not offered as a choice.
  const rooms = await context.database
    .get('subscriptions')
    .query(Q.where('team_id', teamId), Q.where('team_main', Q.notEq(true)))
    .fetch();
  const { permissions } = store.getState();
  const checks = rooms.map(({ rid, t }) =>
    hasPermission(context, [permissions[t === 'c' ? 'delete-c' : 'delete-p']], rid),
  );
  const answers = await Promise.all(checks);
  // Promise.all keeps the order of the rooms, so the index finds the answer for each, and its
  // first entry is for the one permission asked. A single check that rejects fails the whole
  // search.
  return rooms.filter((_, index) => answers[index]?.[0]);
}

/** Lets the user choose first which of the team's rooms go with it. */
export async function askToDeleteTeam(room: SubscriptionRecord, team: string) {
  const context = getContext();
  const asked = plain(room);
  // Without one, every room that is in no team would count as its own.
  if (!context || !asked.teamId) return;
  const isSame = watchKind(room);
  // Without a selection screen nothing is passed, and selected stays undefined.
  const confirm = (selected?: string[]) =>
    showConfirmationAlert({
      message: i18n.t('You_are_deleting_the_team', { team }),
      confirmationText: confirmationText(),
      onPress: () => {
        if (isSame()) store.dispatch(deleteRoom('team', asked, selected));
      },
    });
  try {
    const rooms = await findDeletable(context, asked.teamId);
    // The search takes time; if the context is no longer the current one by then, no question is
    // asked.
    if (!isCurrent(context)) return;
    if (!rooms.length) return confirm();
    NavigationService.navigate('SelectListView', {
      rid: asked.rid,
      title: 'Delete_Team',
      infoText: 'Select_channels_to_delete',
      data: rooms.map(({ rid, name, fname, t }) => ({ rid, name, fname, t })),
      nextAction: confirm,
    });
  } catch (error) {
    logError(error);
    const message = i18n.t('There_was_an_error_while_action', { action: i18n.t('deleting_team') });
    showErrorAlert(message, i18n.t('Cannot_delete'));
  }
}
