/*
 * Sends requests for discussions to the server and leaves the rest to createRoom: waiting for the
 * login, storing, opening and telling of a failure.
 */
import { takeEvery } from 'typed-redux-saga';

import i18n from '@/i18n';
import { undoneText } from '@/lib/errorText';
import { events, logEvent } from '@/lib/log';
import { Refusal } from '@/platform/refusal';
import {
  createDiscussionFailure,
  type createDiscussionRequest,
  createDiscussionSuccess,
} from '@/store/actions/createDiscussion';
import { CREATE_DISCUSSION } from '@/store/actionTypes';

import { createRoom } from './createRoom';

function explain(error: unknown): string {
  // Only a reason that is a text and not empty is shown as it came; otherwise the general words
  // are used.
  const reason = error instanceof Refusal && error.reason;
  if (typeof reason === 'string' && reason) return reason;
  const words = i18n.t('There_was_an_error_while_action', { action: i18n.t('creating_channel') });
  return undoneText(error, words);
}

function* handleRequest({ data }: ReturnType<typeof createDiscussionRequest>) {
  logEvent(events.CD_CREATE);
  yield* createRoom({
    request: data,
    // An answer without a discussion gives undefined. createRoom then throws as it reads the
    // `rid`, and the user is told of a failure.
    create: async ({ client }) => (await client.createDiscussion(data)).discussion,
    onSuccess: createDiscussionSuccess,
    onFailure(error) {
      logEvent(events.CD_CREATE_F);
      return createDiscussionFailure(error);
    },
    explain,
    subject: ['Create_Discussion', data.t_name],
  });
}

/** Makes discussions. */
export function* createDiscussionWatcher() {
  yield* takeEvery(CREATE_DISCUSSION.REQUEST, handleRequest);
}
