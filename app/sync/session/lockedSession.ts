import { call, delay, race, select, take } from 'typed-redux-saga';

import type { NewServer } from '@/client/serverCheck';
import { Cancelled } from '@/lib/cancelled';
import { system } from '@/platform/system';
import { APP_STATE, LOGIN } from '@/store/actionTypes';
import { isLocked } from '@/store/selectors';
import type { User } from '@/store/types';

import { localAuthenticate } from '../screenLock/localAuthentication';
import { hasSessionEnded } from './loginRefusal';
import { createStoredClient } from './storedClient';
import { readUserId } from './storedSession';

/** Between two questions, unless somebody comes back to the app. */
const PAUSE = 60_000;

const isOver = (newServer: NewServer, { id, token }: Partial<User>) =>
  id && token
    ? hasSessionEnded({ client: createStoredClient(newServer, { id, token }) }, { id, token })
    : false;

/** Answers once the server turns out to have ended the session. Without a lock that waits, the next connection tells. */
function* waitForEnd(newServer: NewServer, user: Partial<User>) {
  if (!(yield* select(isLocked))) yield* take(LOGIN.SET_LOCAL_AUTHENTICATED);
  while (!(yield* call(isOver, newServer, user))) {
    yield* race([take(APP_STATE.FOREGROUND), delay(PAUSE)]);
  }
  return true;
}

/**
 * Has the user pass the lock of a stored session. Answers false where there is none any more: who comes after its user could
 * not get past the lock to the login.
 */
export function* openStoredSession(newServer: NewServer, user: Partial<User>) {
  const { hasEnded } = yield* race({
    isOpen: call(localAuthenticate, newServer.server),
    hasEnded: call(waitForEnd, newServer, user),
  });
  if (hasEnded && (yield* call(readUserId, newServer.server)) !== user.id) {
    // Somebody else has logged in since, in another page.
    system.restartApp();
    throw new Cancelled();
  }
  return !hasEnded;
}
