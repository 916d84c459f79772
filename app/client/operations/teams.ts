/*
 * Sends the requests that create, change, convert and delete teams, and those that list their
 * rooms and members. The functions share no state and work through the transport they are given.
 * The two that list rooms check the reply and reject when it has no readable list; the others hand
 * it on as it comes. Rooms to be left or deleted along with a team are named by the caller.
 */
import { TEAM_TYPE } from '@/lib/rooms';
import { id, list, record, text } from '@/lib/shapes';
import type { Transport } from '../types';
import { CREATION_LIMIT } from './creationLimit';
import { checked, readRooms } from './shapes';
import type { NewRoom, Page, RoomType, ServerRoom, Success } from './types';

/**
 * The request differs from that of `createChannel`: people go as `users`, and the room's settings
 * sit under `room`. Privacy is sent as a number in `type`, 1 for a private team.
 */
export const createTeam = (
  transport: Transport,
  { name, users, type, readOnly, broadcast, encrypted }: NewRoom,
) =>
  transport.post<Success & { team: { _id: string; roomId: string; type: number; name: string } }>(
    'teams.create',
    {
      name,
      users,
      type: type ? TEAM_TYPE.PRIVATE : TEAM_TYPE.PUBLIC,
      room: { readOnly, extraData: { broadcast, encrypted } },
    },
    CREATION_LIMIT,
  );

export const addRoomsToTeam = (
  transport: Transport,
  { teamId, rooms }: { teamId: string; rooms: string[] },
) => transport.post<Success & { rooms: ServerRoom[] }>('teams.addRooms', { teamId, rooms }, CREATION_LIMIT);

export const removeTeamRoom = (
  transport: Transport,
  { roomId, teamId }: { roomId: string; teamId: string },
) => transport.post<Success & { room: ServerRoom }>('teams.removeRoom', { roomId, teamId });

/** `rooms` are those of the team's rooms to leave as well. */
export const leaveTeam = (
  transport: Transport,
  { teamName, rooms }: { teamName: string; rooms?: string[] },
) => transport.post<Success>('teams.leave', { teamName, rooms });

type TeamMember = { teamId: string; teamName: string; userId: string; rooms?: string[] };

export const removeTeamMember = (transport: Transport, { teamId, teamName, userId, rooms }: TeamMember) =>
  transport.post<Success>('teams.removeMember', { teamId, teamName, userId, rooms });

export const updateTeamRoom = (
  transport: Transport,
  { roomId, isDefault }: { roomId: string; isDefault: boolean },
) => transport.post<Success & { room: ServerRoom }>('teams.updateRoom', { roomId, isDefault });

/**
 * `roomsToRemove` is passed on as given, even when it is empty, whereas `convertTeamToChannel`
 * leaves an empty list out.
 */
export const deleteTeam = (
  transport: Transport,
  { teamId, roomsToRemove }: { teamId: string; roomsToRemove?: string[] },
) => transport.post<Success>('teams.delete', { teamId, roomsToRemove });

type RoomOfMember = { _id: string; name: string; teamId: string; isLastOwner?: boolean };

/**
 * Entries without an id or a name are left out of `rooms`. `teamId` and `isLastOwner` have no
 * reader here, so their values aren't checked.
 */
export const teamListRoomsOfUser = (
  transport: Transport,
  { teamId, userId }: { teamId: string; userId: string },
) =>
  transport.get<Success & { rooms: RoomOfMember[] }>('teams.listRoomsOfUser', { teamId, userId }).then(
    checked({
      rooms: list(record<RoomOfMember>({ _id: id, name: text }, ['_id', 'name'])),
    }),
  );

type TeamRoomsPage = { teamId: string; count: number; offset: number; type: string; filter?: string | null };

/**
 * A null or empty `filter` is left out of the query. `count` and `offset` choose the page: 25 and
 * 50 ask for the third page of 25.
 */
export const getTeamListRoom = (
  transport: Transport,
  { teamId, count, offset, type, filter }: TeamRoomsPage,
) =>
  transport
    .get<Page & { rooms: ServerRoom[] }>('teams.listRooms', {
      teamId,
      count,
      offset,
      type,
      ...(filter ? { filter } : {}),
    })
    .then(checked({ rooms: readRooms }));

/**
 * Both the endpoint and the names of its fields depend on the kind: a channel needs `channelId`
 * and `channelName`, a group `roomId` and `roomName`. Every kind but 'c' is sent as a group.
 */
export const convertChannelToTeam = (
  transport: Transport,
  { rid, name, type }: { rid: string; name: string; type: RoomType },
) =>
  type === 'c'
    ? transport.plainPost<Success>('channels.convertToTeam', { channelId: rid, channelName: name })
    : transport.plainPost<Success>('groups.convertToTeam', { roomId: rid, roomName: name });

/** `selected` are the team's rooms to delete with it. */
export const convertTeamToChannel = (
  transport: Transport,
  { teamId, selected }: { teamId: string; selected?: string[] },
) =>
  transport.plainPost<Success>('teams.convertToChannel', {
    teamId,
    ...(selected?.length ? { roomsToRemove: selected } : {}),
  });
