import type { Transport } from '../types';
import type { Success } from './types';

type OwnKeys = Success & { publicKey?: string; privateKey?: string };

export const e2eFetchMyKeys = async (transport: Transport): Promise<OwnKeys> => {
  const reply = await transport.get<Success & { public_key?: string; private_key?: string }>(
    'e2e.fetchMyKeys',
  );
  return reply.success
    ? { success: true, publicKey: reply.public_key, privateKey: reply.private_key }
    : { success: false };
};

/** The private key goes out encrypted under the user's password only. */
export const e2eSetUserPublicAndPrivateKeys = (
  transport: Transport,
  publicKey: string,
  encodedPrivateKey: string,
) =>
  transport.post<Success>('e2e.setUserPublicAndPrivateKeys', {
    public_key: publicKey,
    private_key: encodedPrivateKey,
  });

export const e2eRequestSubscriptionKeys = (transport: Transport) =>
  transport.methodCallWrapper<unknown>('e2e.requestSubscriptionKeys');

type UserWithoutKey = { _id: string; e2e: { public_key: string } };

export const e2eGetUsersOfRoomWithoutKey = (transport: Transport, rid: string) =>
  transport.get<Success & { users: UserWithoutKey[] }>('e2e.getUsersOfRoomWithoutKey', { rid });

export const e2eSetRoomKeyID = (transport: Transport, rid: string, keyID: string) =>
  transport.post<Success>('e2e.setRoomKeyID', { rid, keyID });

export const e2eUpdateGroupKey = (transport: Transport, uid: string, rid: string, key: string) =>
  transport.post<Success>('e2e.updateGroupKey', { uid, rid, key });

/** Asks the room's members for the key. */
export const e2eRequestRoomKey = (transport: Transport, rid: string, keyId: string) =>
  transport.methodCallWrapper<unknown>('stream-notify-room-users', `${rid}/e2ekeyRequest`, rid, keyId);

/** The user's own stream has to be silent before the server starts to withdraw the keys. */
export const e2eResetOwnKey = async (
  transport: Transport,
  unsubscribeRooms: () => Promise<void> | void,
): Promise<boolean> => {
  await unsubscribeRooms();
  return (await transport.methodCallWrapper<unknown>('e2e.resetOwnE2EKey')) === true;
};
