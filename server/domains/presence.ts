/*
 * Sets a user's chosen status and message, lists who is present, and takes the away and online
 * signals of a session. A chosen status is written to the user and announced directly, whereas the
 * two signals only mark the session and leave the outcome to `updatePresence`.
 */
import { CallError } from '../calls/errors';
import type { Status } from '../workspace/types';
import { publicRecord } from '../workspace/user-records';
import type { Services } from './services';

const STATUSES: unknown[] = ['online', 'away', 'busy', 'offline'] satisfies Status[];

export function addPresence({ calls, news, updatePresence }: Services) {
  calls.rest('POST users.setStatus', ({ user, body }) => {
    const { status, message } = body;
    if (status !== undefined && !STATUSES.includes(status)) {
      throw new CallError(
        'error-invalid-status',
        'Valid status types include online, away, offline, and busy.',
      );
    }
    // Both fields are set together, so the choice takes effect at once and is recorded as the
    // default too.
    if (status !== undefined) user.statusDefault = user.status = status as Status;
    if (typeof message === 'string') user.statusText = message;
    news.status(user);
  });

  /** Without ids: everybody who is there. */
  calls.rest('GET users.presence', ({ workspace, query }) => {
    const ids = query.get('ids')?.split(',');
    // Unknown ids yield an empty array, which `flatMap` drops, so they are missing from the answer
    // without an error.
    const users = ids
      ? ids.flatMap((id) => workspace.users.get(id) ?? [])
      : workspace.users.all().filter(({ status }) => status !== 'offline');
    return { users: users.map(publicRecord), full: !ids };
  });

  for (const [method, isAway] of [
    ['UserPresence:away', true],
    ['UserPresence:online', false],
  ] as const) {
    calls.method(method, ({ user, session }) => {
      if (session) session.isAway = isAway;
      updatePresence(user);
    });
  }
}
