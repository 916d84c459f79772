/*
 * Asks the server for a room's invite link and puts it into the store; in the other direction,
 * redeems the token of a link that was opened and then shows its room. A token is also kept in
 * storage under its server's key, and selecting that server brings it back while it is young
 * enough. The sagas that ask the server take the context before they wait and compare it
 * afterwards, so an answer for a session that has ended doesn't reach the store. Failures of
 * redeeming go through an action of their own, which tells the user and may lead to a new request.
 */
import { call, delay, put, select, takeEvery, takeLatest } from 'typed-redux-saga';

import i18n from '@/i18n';
import { askFirst, showErrorAlert } from '@/lib/alert';
import { isCancelled } from '@/lib/cancelled';
import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { INVITE_KEY } from '@/lib/storageKeys';
import { isUnanswered } from '@/platform/failure';
import type { RootState } from '@/store';
import {
  type inviteLinksClear,
  type inviteLinksCreate,
  inviteLinksFailure,
  inviteLinksRequest,
  inviteLinksSetInvite,
  inviteLinksSetToken,
  inviteLinksSuccess,
} from '@/store/actions/inviteLinks';
import type { selectServerSuccess } from '@/store/actions/server';
import { INVITE_LINKS, SERVER } from '@/store/actionTypes';

import { getContext, isCurrent, type ServerContext } from '../context';
import { showRoom, watchUser } from '../links/showRoom';
import { mayPass } from '../untilAnswered';
import { isInviteAwaited } from './inviteLife';

/** Until the new member's room has come in. Without it, the room would offer to join it. */
const ROOM_ARRIVAL = 1000;

type Action = ReturnType<typeof inviteLinksCreate | typeof inviteLinksClear>;

function* createInvite(action: Action) {
  const context = getContext();
  // Clearing comes here too: takeLatest has then already cancelled a creation under way, and as
  // the action has no rid nothing new begins.
  if (!context || !('rid' in action)) return;
  const { days, maxUses } = yield* select((state: RootState) => state.inviteLinks);
  try {
    const invite = yield* call(context.client.findOrCreateInvite, { rid: action.rid, days, maxUses });
    if (isCurrent(context)) yield* put(inviteLinksSetInvite(invite));
  } catch (error) {
    logError(error);
    // A call that was cancelled, or whose session is over, is logged but not shown to the user.
    if (isCancelled(error) || !isCurrent(context)) return;
    const message = i18n.t('There_was_an_error_while_action', { action: i18n.t('creating_invite') });
    showErrorAlert(message, i18n.t('Oops'));
  }
}

/**
 * One entry for each server, so invitations to two servers don't overwrite each other.
 */
const keyOf = (server: string) => `${INVITE_KEY}-${server}`;

/** Whoever was invited may load the page anew on the way to an account. */
const keepToken = ({ token, server, openedAt }: ReturnType<typeof inviteLinksSetToken>) =>
  PreferenceStore.setMapAsync(keyOf(server), { token, openedAt }).catch(logError);

/**
 * A failure is logged and not thrown, so it can't turn a redeemed invitation into a failed one.
 * Anything with a server will do, a context included.
 */
const forgetToken = ({ server }: { server: string }) =>
  PreferenceStore.removeItem(keyOf(server)).catch(logError);

/**
 * Without a server in the action only the store is cleared, and the kept token can still be
 * recalled.
 */
const turnDown = ({ server }: ReturnType<typeof inviteLinksClear>) => server && forgetToken({ server });

function* recallToken({ server }: ReturnType<typeof selectServerSuccess>) {
  const kept = yield* call(() =>
    PreferenceStore.getMapAsync<{ token: string; openedAt: number }>(keyOf(server)),
  );
  if (!kept) return;
  const { token, openedAt } = kept;
  // An entry without a time counts as opened at 0 and is removed as too old.
  if (!isInviteAwaited(openedAt)) {
    yield* call(forgetToken, { server });
    return;
  }
  const isKnown = yield* select((state: RootState) => !!state.inviteLinks.token);
  // A token already in the store goes first, and the server may have changed during the read.
  // Setting the token stores it again, but with its first opening time, so a recall doesn't
  // prolong its hour.
  if (!isKnown && getContext()?.server === server) yield* put(inviteLinksSetToken(token, server, openedAt));
}

async function redeem({ client }: ServerContext, token: string) {
  const { valid } = await client.validateInviteToken(token);
  // Undefined means that the server turned the token down; an error thrown means that the outcome
  // is unknown or the call was refused.
  return valid ? client.useInviteToken(token) : undefined;
}

function* handleInviteRequest({ token }: ReturnType<typeof inviteLinksRequest>) {
  const context = getContext();
  if (!context) return;
  // Begun before the request, so that what the user does while it runs counts as well.
  const hasGoneOn = watchUser();
  try {
    const answer = yield* call(redeem, context, token);
    // Any answer settles the token, so it is forgotten even where the session has changed
    // meanwhile. Otherwise the next selection of the server would bring it back.
    yield* call(forgetToken, context);
    if (!isCurrent(context)) return;
    if (!answer) {
      yield* put(inviteLinksFailure());
      return;
    }
    yield* put(inviteLinksSuccess());
    if (!answer.room?.rid) return;
    yield* delay(ROOM_ARRIVAL);
    if (!hasGoneOn()) yield* showRoom(context, answer.room);
  } catch (error) {
    logError(error);
    // These errors say nothing about the token itself. It stays stored and goes along with the
    // failure, so that it can be tried again; after any other error it is forgotten and reported
    // as invalid.
    const isUnchecked = isCancelled(error) || mayPass(error) || isUnanswered(error);
    if (!isUnchecked) yield* call(forgetToken, context);
    if (isCurrent(context)) yield* put(inviteLinksFailure(isUnchecked ? { token, error } : undefined));
  }
}

function* tellFailure({ unchecked }: ReturnType<typeof inviteLinksFailure>) {
  if (!unchecked) {
    showErrorAlert(i18n.t('Invalid_or_expired_invite_token'), i18n.t('Oops'));
    return;
  }
  const reason = errorText(unchecked.error);
  if (!reason) return;
  // Taken before the question, which may stay open for long: the token is not tried again in a
  // session that has replaced this one.
  const context = getContext();
  const isWanted = yield* call(askFirst, {
    title: i18n.t('Invite_not_used'),
    message: reason,
    confirmationText: i18n.t('Try_again'),
  });
  if (isWanted && context && isCurrent(context)) yield* put(inviteLinksRequest(unchecked.token));
}

/**
 * Makes a room's invite link, and follows one. A link that comes after its screen was closed, or after a newer request, is
 * dropped.
 */
export function* inviteWatcher() {
  yield* takeEvery(INVITE_LINKS.SET_TOKEN, keepToken);
  yield* takeEvery(INVITE_LINKS.CLEAR, turnDown);
  yield* takeLatest(SERVER.SELECT_SUCCESS, recallToken);
  yield* takeLatest([INVITE_LINKS.CREATE, INVITE_LINKS.CLEAR], createInvite);
  yield* takeLatest(INVITE_LINKS.REQUEST, handleInviteRequest);
  // A newer failure ends the wait for the earlier question, whose answer then starts no request.
  yield* takeLatest(INVITE_LINKS.FAILURE, tellFailure);
}
