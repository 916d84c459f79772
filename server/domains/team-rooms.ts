/*
 * Lists the rooms of a team, adds and removes them, and sets whether members join one by default.
 * The calls that change something go through managedTeam, which finds the team and checks one
 * named permission in it. A room belongs to a team through its teamId, so joining and leaving a
 * team are both plain room changes.
 */
import { isAllowed } from '../calls/access';
import { CallError, notAllowed, refusedById } from '../calls/errors';
import { beginMembership } from '../live/joining';
import { isLastOwner } from '../live/leaving';
import { changeRoom } from '../live/room-changes';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { page } from './paging';
import type { Services } from './services';
import { findTeam } from './teams';

/** The rooms that belong to a team. */
export function addTeamRooms(services: Services) {
  const { calls } = services;

  calls.rest('GET teams.listRooms', ({ workspace, user, query }) => {
    // The query becomes a plain object, because findTeam reads the team's id or name from one.
    const team = findTeam(workspace, user, Object.fromEntries(query));
    // Without this right, the list holds only the rooms the user may read.
    const seesAll = isAllowed(workspace, user, team, 'view-all-team-channels');
    // An empty filter matches every room. Below, the line break between the two names keeps a
    // match from running from one into the other.
    const filter = (query.get('filter') ?? '').toLowerCase();
    const found = workspace.rooms
      .inTeam(team.teamId)
      .filter(({ _id }) => seesAll || workspace.rooms.mayRead(_id, user))
      .filter(({ teamDefault }) => query.get('type') !== 'autoJoin' || teamDefault)
      .filter(({ name = '', fname = '' }) => `${name}\n${fname}`.toLowerCase().includes(filter))
      .sort((a, b) => (a.fname ?? '').localeCompare(b.fname ?? '', 'zh-CN'));
    const { part, ...numbers } = page(found, query);
    return { rooms: part, ...numbers };
  });

  /** Also told of somebody else, to those who may take that one out of the team. */
  calls.rest('GET teams.listRoomsOfUser', ({ workspace, user, query }) => {
    const { rooms } = workspace;
    // Without a userId the call is about whoever asks, and finding the team is then enough.
    const userId = query.get('userId') ?? user._id;
    const named = Object.fromEntries(query);
    const team =
      userId === user._id
        ? findTeam(workspace, user, named)
        : managedTeam(workspace, user, named, 'edit-team-member');
    // Rooms the person isn't in drop out. isLastOwner tells beforehand where leaving would be
    // refused.
    const joined = rooms.inTeam(team.teamId).flatMap((room) => {
      const subscription = rooms.membership(room._id, userId);
      return subscription ? [{ ...room, isLastOwner: isLastOwner(workspace, subscription) }] : [];
    });
    const { part, ...numbers } = page(joined, query);
    return { rooms: part, ...numbers };
  });

  calls.rest('POST teams.addRooms', ({ workspace, user, body }) => {
    const team = managedTeam(workspace, user, body, 'add-team-channel');
    const ids = Array.isArray(body.rooms) ? body.rooms : [];
    if (ids.length === 0) throw new CallError('error-invalid-params', 'There are no rooms to add');
    // All ids are checked before the first room changes, so one bad id adds none of them. Direct
    // rooms, discussions and rooms that already have a team are refused.
    const added = ids.map((id) => {
      const room = workspace.rooms.get(String(id));
      if (!room || room.t === 'd' || room.prid) throw refusedById('invalid-room');
      if (room.teamId) throw refusedById('room-already-on-team');
      // Owning the room is required on top of the right in the team, except for admins.
      const isOwner = workspace.rooms.membership(room._id, user._id)?.roles.includes('owner');
      if (!isOwner && !user.roles.includes('admin')) throw refusedById('error-no-owner-channel');
      return room;
    });
    for (const room of added) changeRoom(services, workspace, room, { teamId: team.teamId });
    return { rooms: added };
  });

  calls.rest('POST teams.removeRoom', ({ workspace, user, body }) => {
    const team = managedTeam(workspace, user, body, 'remove-team-channel');
    // Searched among this team's rooms only, so the right in one team can't release a room of
    // another.
    const room = workspace.rooms.inTeam(team.teamId).find(({ _id }) => _id === body.roomId);
    if (!room) throw refusedById('room-not-on-that-team');
    releaseRoom(services, workspace, room);
    return { room };
  });

  /** The team's members join a room from the moment on that it is theirs by default. */
  calls.rest('POST teams.updateRoom', ({ workspace, user, body }) => {
    const { rooms, users } = workspace;
    const room = rooms.get(String(body.roomId));
    // The team's main room can't be a default room of its own team.
    if (!room?.teamId || room.teamMain) throw refusedById('invalid-room');
    // The room stands in for the request here: its own teamId says in which team the right is
    // needed.
    const team = managedTeam(workspace, user, room, 'edit-team-channel');
    if (typeof body.isDefault !== 'boolean') {
      throw new CallError('error-invalid-params', 'The parameter "isDefault" must be true or false');
    }
    changeRoom(services, workspace, room, { teamDefault: body.isDefault });
    // Switching the default off changes only the mark; nobody is taken out of the room.
    if (body.isDefault) {
      // Members whose account can't be found are left out.
      const members = rooms.subscriptionsIn(team._id).flatMap(({ u }) => users.get(u._id) ?? []);
      for (const member of members) beginMembership(services, workspace, room, member, user);
    }
    return { room };
  });
}

/** A team in which the user may do something that not everybody may. */
export function managedTeam(
  workspace: Workspace,
  user: User,
  { teamId, teamName }: { teamId?: unknown; teamName?: unknown },
  permission: string,
): Room {
  // The permission is checked in the team that was found, so the team has to be looked up first.
  const team = findTeam(workspace, user, { teamId, teamName });
  if (!isAllowed(workspace, user, team, permission)) throw notAllowed();
  return team;
}

/** The room goes on without its team. */
export const releaseRoom = (services: Services, workspace: Workspace, room: Room) =>
  changeRoom(services, workspace, room, { teamId: undefined, teamDefault: undefined });
