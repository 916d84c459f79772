import { roomTypeToApiType } from '@/lib/rooms';
import { list, record, text } from '@/lib/shapes';
import type { Transport } from '../types';
import { checked, readAccount, readUsers } from './shapes';
import type { Account, RoomType, ServerUser, Success } from './types';

type RoomMember = { roomId: string; t: RoomType; userId: string };

type RolesInRoom = { u: Account; roles: string[] };

export const getRoomRoles = (transport: Transport, roomId: string, t: RoomType) =>
  transport
    .get<Success & { roles: RolesInRoom[] }>(`${roomTypeToApiType(t)}.roles`, {
      roomId,
    })
    .then(
      checked({
        roles: list(record<RolesInRoom>({ u: readAccount, roles: list(text) }, ['u', 'roles'])),
      }),
    );

/** Without `allUsers` only those who are online. */
export const getRoomMembers = async (
  transport: Transport,
  rid: string,
  allUsers: boolean,
  skip = 0,
  limit = 10,
) => {
  const page = { skip, limit };
  type Reply = { records: ServerUser[] };
  const reply = await transport.methodCallWrapper<Reply>('getUsersOfRoom', rid, allUsers, page);
  // Not every server tells how many there are; a page that isn't full is the last.
  return { ...checked({ records: readUsers })(reply), isLast: reply.records.length < limit };
};

export const addUsersToRoom = (transport: Transport, rid: string, usernames: string[]) =>
  transport.methodCallWrapper<unknown>('addUsersToRoom', { rid, users: usernames });

export const removeUserFromRoom = (transport: Transport, { roomId, t, userId }: RoomMember) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.kick`, { roomId, userId });

export const toggleRoomOwner = (
  transport: Transport,
  { roomId, t, userId, isOwner }: RoomMember & { isOwner: boolean },
) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.${isOwner ? 'addOwner' : 'removeOwner'}`, {
    roomId,
    userId,
  });

export const toggleRoomLeader = (
  transport: Transport,
  { roomId, t, userId, isLeader }: RoomMember & { isLeader: boolean },
) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.${isLeader ? 'addLeader' : 'removeLeader'}`, {
    roomId,
    userId,
  });

export const toggleRoomModerator = (
  transport: Transport,
  { roomId, t, userId, isModerator }: RoomMember & { isModerator: boolean },
) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.${isModerator ? 'addModerator' : 'removeModerator'}`, {
    roomId,
    userId,
  });

export const toggleMuteUserInRoom = (transport: Transport, rid: string, username: string, mute: boolean) =>
  transport.methodCallWrapper<unknown>(mute ? 'muteUserInRoom' : 'unmuteUserInRoom', { rid, username });

/** `blocked` is the other user's id. */
export const toggleBlockUser = (transport: Transport, rid: string, blocked: string, block: boolean) =>
  transport.methodCallWrapper<unknown>(block ? 'blockUser' : 'unblockUser', { rid, blocked });

export const ignoreUser = (
  transport: Transport,
  { rid, userId, ignore }: { rid: string; userId: string; ignore: boolean },
) => transport.get<Success>('chat.ignoreUser', { rid, userId, ignore });
