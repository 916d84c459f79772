import { Refusal } from '@/platform/refusal';
import type { Transport } from '../types';
import type { Success } from './types';

type OwnKeys = { public_key?: string; private_key?: string };

/** As the server holds them: none where the user has not made any. An answer that doesn't say must not pass for that. */
export async function e2eFetchMyKeys(transport: Transport) {
  const reply = await transport.get<Success & OwnKeys>('e2e.fetchMyKeys');
  if (reply?.success !== true) throw new Refusal({ status: 200, data: reply });
  return { publicKey: reply.public_key, privateKey: reply.private_key };
}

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

export type UserWithoutKey = { _id: string; e2e?: { public_key?: string } };

export const e2eGetUsersOfRoomWithoutKey = (transport: Transport, rid: string) =>
  transport.get<Success & { users: UserWithoutKey[] }>('e2e.getUsersOfRoomWithoutKey', { rid });

export const e2eSetRoomKeyID = (transport: Transport, rid: string, keyID: string) =>
  transport.post<Success>('e2e.setRoomKeyID', { rid, keyID });

export const e2eUpdateGroupKey = (transport: Transport, uid: string, rid: string, key: string) =>
  transport.post<Success>('e2e.updateGroupKey', { uid, rid, key });

/** Asks the room's members for the key. */
export const e2eRequestRoomKey = (transport: Transport, rid: string, keyId: string) =>
  transport.methodCallWrapper<unknown>('stream-notify-room-users', `${rid}/e2ekeyRequest`, rid, keyId);

/** Withdraws the user's keys. The server logs the user out with them. */
export const e2eResetOwnKey = async (transport: Transport): Promise<boolean> =>
  (await transport.methodCallWrapper<unknown>('e2e.resetOwnE2EKey')) === true;
