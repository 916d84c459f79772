import { call, delay, put, select, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import type { RootState } from '@/store';
import {
  type inviteLinksClear,
  type inviteLinksCreate,
  inviteLinksFailure,
  type inviteLinksRequest,
  inviteLinksSetInvite,
  inviteLinksSuccess,
} from '@/store/actions/inviteLinks';
import { INVITE_LINKS } from '@/store/actionTypes';

import { getContext, isCurrent, type ServerContext } from '../context';
import { showRoom } from '../links/showRoom';

/** Until the new member's room has come in. Without it, the room would offer to join it. */
const ROOM_ARRIVAL = 1000;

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

async function redeem({ client }: ServerContext, token: string) {
  const { valid } = await client.validateInviteToken(token);
  return valid ? client.useInviteToken(token) : undefined;
}

function* handleInviteRequest({ token }: ReturnType<typeof inviteLinksRequest>) {
  const context = getContext();
  if (!context) return;
  try {
    const answer = yield* call(redeem, context, token);
    if (!isCurrent(context)) return;
    if (!answer) {
      yield* put(inviteLinksFailure());
      return;
    }
    yield* put(inviteLinksSuccess());
    if (!answer.room?.rid) return;
    yield* delay(ROOM_ARRIVAL);
    yield* showRoom(context, answer.room);
  } catch (error) {
    if (isCurrent(context)) yield* put(inviteLinksFailure());
    logError(error);
  }
}

const tellFailure = () => showErrorAlert(i18n.t('Invalid_or_expired_invite_token'), i18n.t('Oops'));

/**
 * Makes a room's invite link, and follows one. A link that comes after its screen was closed, or after a newer request, is
 * dropped.
 */
export function* inviteWatcher() {
  yield* takeLatest([INVITE_LINKS.CREATE, INVITE_LINKS.CLEAR], createInvite);
  yield* takeLatest(INVITE_LINKS.REQUEST, handleInviteRequest);
  yield* takeLatest(INVITE_LINKS.FAILURE, tellFailure);
}
