import { joinedRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { requireText } from '../calls/params';
import { requireCode, requireIdentity } from '../calls/second-factor';
import { changeRoom } from '../live/room-changes';
import { endSessions } from '../live/sessions';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/** The server only keeps the users' keys and hands those of rooms from one member to the other; it can read none. */
export function addEncryptionKeys(services: Services) {
  const { calls, news } = services;

  /** Whoever has new keys can't read any more what was encrypted for the old ones. */
  function forgetRoomKeys({ rooms }: Workspace, { _id }: User) {
    for (const subscription of rooms.subscriptionsOf(_id)) {
      if (!subscription.E2EKey) continue;
      delete subscription.E2EKey;
      news.subscription(subscription);
    }
  }

  /** Those members answer whose clients are open and hold the key. */
  function askForKey({ rooms }: Workspace, { _id, e2eKeyId }: Room, asking: User) {
    for (const { u } of rooms.subscriptionsIn(_id)) {
      if (u._id !== asking._id) news.toUser(u._id, 'e2ekeyRequest', _id, e2eKeyId);
    }
  }

  calls.rest('GET e2e.fetchMyKeys', ({ user }) => ({ ...user.encryptionKeys }));

  calls.rest('POST e2e.setUserPublicAndPrivateKeys', ({ workspace, user, body, secondFactor }) => {
    const keys = {
      public_key: requireText(body, 'public_key'),
      private_key: requireText(body, 'private_key'),
    };
    const former = user.encryptionKeys;
    if (former) requireCode(user, secondFactor);
    user.encryptionKeys = keys;
    if (former && former.public_key !== keys.public_key) forgetRoomKeys(workspace, user);
  });

  /** All clients have to sign in again, since they hold the old keys. */
  calls.method('e2e.resetOwnE2EKey', ({ workspace, user, secondFactor }) => {
    requireIdentity(user, secondFactor);
    user.encryptionKeys = undefined;
    forgetRoomKeys(workspace, user);
    setImmediate(() => endSessions(services, workspace, user));
    return true;
  });

  calls.method('e2e.requestSubscriptionKeys', ({ workspace, user }) => {
    for (const { rid, E2EKey } of workspace.rooms.subscriptionsOf(user._id)) {
      const room = workspace.rooms.get(rid);
      if (room?.e2eKeyId && !E2EKey) askForKey(workspace, room, user);
    }
    return true;
  });

  calls.method('stream-notify-room-users', ({ workspace, user }, event, rid, keyId) => {
    const { room } = joinedRoom(workspace, user, rid);
    if (event !== `${room._id}/e2ekeyRequest` || keyId !== room.e2eKeyId) throw notAllowed();
    askForKey(workspace, room, user);
  });

  calls.rest('POST e2e.setRoomKeyID', ({ workspace, user, body }) => {
    const { room } = joinedRoom(workspace, user, body.rid);
    // Of two who begin at the same time the second has to take the key of the first.
    if (room.e2eKeyId) throw new CallError('error-room-e2e-key-already-exists', 'The room has a key');
    changeRoom(services, workspace, room, { e2eKeyId: requireText(body, 'keyID') });
  });

  /** Whoever made the key is among them: it has to be there for that user's other devices too. */
  calls.rest('GET e2e.getUsersOfRoomWithoutKey', ({ workspace, user, query }) => {
    const { room } = joinedRoom(workspace, user, query.get('rid'));
    const users = workspace.rooms.subscriptionsIn(room._id).flatMap(({ u, E2EKey }) => {
      const keys = workspace.users.get(u._id)?.encryptionKeys;
      return keys && !E2EKey ? [{ _id: u._id, e2e: { public_key: keys.public_key } }] : [];
    });
    return { users };
  });

  /** Any member may replace another's copy, also by what opens nothing: clients have to bear it. */
  calls.rest('POST e2e.updateGroupKey', ({ workspace, user, body }) => {
    const { room } = joinedRoom(workspace, user, body.rid);
    const subscription = workspace.rooms.membership(room._id, requireText(body, 'uid'));
    if (!subscription) throw new CallError('error-invalid-user', 'The user is not a member of the room');
    subscription.E2EKey = requireText(body, 'key');
    news.subscription(subscription);
  });
}
