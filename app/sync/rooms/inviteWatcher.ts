import { call, put, select, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import type { RootState } from '@/store';
import { INVITE_LINKS } from '@/store/actionTypes';
import {
  type inviteLinksClear,
  type inviteLinksCreate,
  inviteLinksSetInvite,
} from '@/store/actions/inviteLinks';

import { getContext, isCurrent } from '../context';

type Action = ReturnType<typeof inviteLinksCreate | typeof inviteLinksClear>;

function* createInvite(action: Action) {
  const context = getContext();
  if (!context || !('rid' in action)) return;
  const { days, maxUses } = yield* select((state: RootState) => state.inviteLinks);
  try {
    const invite = yield* call(context.client.findOrCreateInvite, { rid: action.rid, days, maxUses });
    if (isCurrent(context)) yield* put(inviteLinksSetInvite(invite));
  } catch (error) {
    logError(error);
    if (isCancelled(error) || !isCurrent(context)) return;
    const message = i18n.t('There_was_an_error_while_action', { action: i18n.t('creating_invite') });
    showErrorAlert(message, i18n.t('Oops'));
  }
}

/** Fetches a room's invite link. One that comes after the screen was closed, or after a newer request, is dropped. */
export function* inviteWatcher() {
  yield* takeLatest([INVITE_LINKS.CREATE, INVITE_LINKS.CLEAR], createInvite);
}
