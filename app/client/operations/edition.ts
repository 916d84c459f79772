import { isCancelled } from '@/lib/cancelled';
import { Refusal } from '@/platform/refusal';
import type { SendCodeResult, User } from '@/store/types';
import type { EditionRequest, Transport } from '../types';
import { hasMemberServices } from './membership';
import { checked, readRooms, readUsers } from './shapes';
import type { Page, ServerRoom, ServerUser, Success } from './types';

const REQUEST_FAILED = '网络异常';
const REQUEST_TIMED_OUT = '请求超时';

type Answer = Success & { msg?: string; message?: string };

/** A refusal rejects with the server's reply, which carries its words for the user. */
const accepted = <Reply extends Answer>(reply: Reply | null): Reply => {
  if (reply?.success !== true) throw reply ? new Refusal(reply) : new Error(REQUEST_FAILED);
  return reply;
};

/** For callers that only tell the user that it failed, whatever the reason. */
const requestOrPlainFailure = async <Reply>(transport: Transport, options: EditionRequest) => {
  try {
    return await transport.editionRequest<Reply>(options);
  } catch (error) {
    throw isCancelled(error) ? error : new Error(REQUEST_FAILED);
  }
};

/** The login to the very server that is called, which need not be the one that the app is at by now. */
function ownLogin({ environment }: Transport) {
  const { token, id: uid } = environment.user();
  return token && uid ? { token, uid } : undefined;
}

/** Never rejects: a failure is a result without success, with a text to show. */
export const sendCode = async (transport: Transport, mobile: string): Promise<SendCodeResult> => {
  try {
    return await transport.editionRequest({ path: 'sms.sent', method: 'POST', body: { mobile } });
  } catch (error) {
    if (error instanceof Refusal) return { msg: error.words };
    const isLate = error instanceof Error && error.message === REQUEST_TIMED_OUT;
    return { msg: isLate ? REQUEST_TIMED_OUT : REQUEST_FAILED };
  }
};

/** Resolves only when the server confirms that this code was sent to this number. */
export const verifyCode = async (transport: Transport, mobile: string, code: string) =>
  accepted(
    await transport.editionRequest<Answer>({ path: 'sms.sent', method: 'POST', body: { mobile, code } }),
  );

type Registration = { name: string; pass: string; mobile: string; code: string };

export const register = async (transport: Transport, body: Registration) =>
  accepted(
    await transport.editionRequest<Answer & { user: { username: string } }>({
      path: 'users.registerByMobile',
      method: 'POST',
      body,
      isFinal: true,
    }),
  );

type CarrierLoginReply = Answer & {
  authToken: string;
  me: Omit<User, 'id' | 'token'> & { _id: string };
};

/**
 * Exchanges the carrier's token for a login, at the operator's own server only: whoever has the token gets into the
 * account that the number has there.
 */
export const onePassResister = async (transport: Transport, { token }: { token: string }) => {
  if (!hasMemberServices(transport)) throw new Error('Kept the carrier’s token from another server');
  return accepted(
    await requestOrPlainFailure<CarrierLoginReply>(transport, {
      path: 'mobile.token',
      method: 'POST',
      body: { token },
    }),
  );
};

type PasswordReset = { mobile: string; code: string; password: string; confirmPassword: string };

export const forgotPassword = async (transport: Transport, body: PasswordReset) =>
  accepted(
    await transport.editionRequest<Answer>({
      path: 'users.resetPassword',
      method: 'POST',
      body,
      isFinal: true,
    }),
  );

/** All that the user has written in conversations goes with the account. */
const DELETION_LIMIT = 60_000;

/** Resolves only when the server confirms that the account is gone. Only what the server has denied rejects with a `Refusal`. */
export const deleteUser = async (
  transport: Transport,
  { token: auth }: { token: { token: string; uid: string } },
) =>
  accepted(
    await transport.editionRequest<Answer>({
      path: 'users.deleteOwnAccount',
      method: 'POST',
      body: { confirmRelinquish: true },
      auth,
      limit: DELETION_LIMIT,
    }),
  );

type Coordinates = [longitude: number, latitude: number];

export const setLocation = (transport: Transport, coordinates: Coordinates) =>
  requestOrPlainFailure<Answer>(transport, {
    path: 'users.location',
    method: 'POST',
    body: { coordinates, type: 'Point' },
    auth: ownLogin(transport),
  });

const NEARBY_PAGE = 100;
const NEARBY_METRES = 30000;

/** Pages count from 1. */
export const getUserNearbyList = async (transport: Transport, coordinates: Coordinates, page: number) => {
  const reply = await requestOrPlainFailure<Page & { users: ServerUser[] }>(transport, {
    path: `users.nearest?count=${NEARBY_PAGE}&offset=${NEARBY_PAGE * (page - 1)}`,
    method: 'POST',
    body: { coordinates, distance: NEARBY_METRES },
    auth: ownLogin(transport),
  });
  return checked({ users: readUsers })(accepted(reply));
};

export const getUserRooms = async (
  transport: Transport,
  roomType: 'direct' | 'team' | 'channel',
  offset: number,
  count: number,
) => {
  const reply = accepted(
    await requestOrPlainFailure<Page & { rooms: ServerRoom[] }>(transport, {
      path: `rooms.list?roomType=${roomType}&offset=${offset}&count=${count}`,
      auth: ownLogin(transport),
    }),
  );
  return { ...checked({ rooms: readRooms })(reply), isPartial: reply.total > reply.rooms.length };
};

/** The project groups that someone has made; null where the server doesn't tell, as any but the operator's. */
export const getUserProjectGroups = async (
  transport: Transport,
  userId: string,
): Promise<ServerRoom[] | null> => {
  try {
    const reply = await transport.editionRequest<Answer & { channels: ServerRoom[] }>({
      path: `channels.list.by.uid?userId=${encodeURIComponent(userId)}`,
      auth: ownLogin(transport),
    });
    return checked({ channels: readRooms })(accepted(reply)).channels;
  } catch (error) {
    if (error instanceof Refusal) return null;
    throw error;
  }
};

/** `ids` are joined by commas. */
export const getUserInfoByIds = async (transport: Transport, ids: string) => {
  const reply = await requestOrPlainFailure<Success & { users: ServerUser[] }>(transport, {
    path: `userinfo.by.ids?ids=${encodeURIComponent(ids)}`,
    auth: ownLogin(transport),
  });
  return (reply.success && readUsers(reply.users)) || [];
};
