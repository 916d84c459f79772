import { requireText } from '../calls/params';
import { requireIdentity } from '../calls/second-factor';
import { endSessions } from '../live/sessions';
import type { Services } from './services';

/** The server only keeps the users' keys; it can't read the private ones. */
export function addEncryptionKeys(services: Services) {
  const { calls } = services;
  calls.rest('GET e2e.fetchMyKeys', ({ user }) => ({ ...user.encryptionKeys }));

  calls.rest('POST e2e.setUserPublicAndPrivateKeys', ({ user, body }) => {
    user.encryptionKeys = {
      public_key: requireText(body, 'public_key'),
      private_key: requireText(body, 'private_key'),
    };
  });

  /** All clients have to sign in again, since they hold the old keys. */
  calls.method('e2e.resetOwnE2EKey', ({ workspace, user, secondFactor }) => {
    requireIdentity(user, secondFactor);
    user.encryptionKeys = undefined;
    setImmediate(() => endSessions(services, workspace, user));
    return true;
  });
}
