/*
 * Answers the calls that list teams, describe one with its members, and turn a channel or group
 * into a team. A team is derived from a room flagged `teamMain`, whose `teamId` also links the
 * team's other rooms to it. `findTeam` therefore searches the rooms, and `teamRecord` shapes the
 * one it finds into the answer. Conversion only marks an existing room, which keeps its own id.
 */
import { managedRoom } from '../calls/access';
import { notAllowed, refusedById } from '../calls/errors';
import { changeRoom } from '../live/room-changes';
import { randomId } from '../workspace/ids';
import type { Room, User } from '../workspace/types';
import { publicRecord } from '../workspace/user-records';
import type { Workspace } from '../workspace/workspace';
import { page } from './paging';
import type { Services } from './services';

/** A team is its main room: its members are the team's, and so are the roles they hold there. */
export function addTeams(services: Services) {
  const { calls } = services;

  calls.rest('GET teams.list', ({ workspace: { rooms }, user, query }) => {
    // The flag is read from the subscription here but from the room in `findTeam`, so both have to
    // carry it.
    const own = rooms.subscriptionsOf(user._id).filter(({ teamMain }) => teamMain);
    const { part, ...numbers } = page(
      own.flatMap(({ rid }) => rooms.get(rid) ?? []),
      query,
    );
    const teams = part.map((room) => ({
      ...teamRecord(room),
      rooms: rooms.inTeam(room.teamId).length,
      numberOfUsers: room.usersCount,
    }));
    return { teams, ...numbers };
  });

  calls.rest('GET teams.info', ({ workspace, user, query }) => ({
    teamInfo: teamRecord(findTeam(workspace, user, Object.fromEntries(query))),
  }));

  calls.rest('GET teams.members', ({ workspace, user, query }) => {
    const team = findTeam(workspace, user, Object.fromEntries(query));
    const { part, ...numbers } = page(workspace.rooms.subscriptionsIn(team._id), query);
    // Members whose user record is gone drop out after paging, so a page can come out shorter than
    // the part it was cut from.
    const members = part.flatMap(({ u, roles, ts }) => {
      const member = workspace.users.get(u._id);
      return member ? [{ user: publicRecord(member), roles, createdAt: ts }] : [];
    });
    return { members, ...numbers };
  });

  for (const [family, id] of [
    ['channels', 'channelId'],
    ['groups', 'roomId'],
  ] as const) {
    calls.rest(`POST ${family}.convertToTeam`, ({ workspace, user, body }) => {
      const room = managedRoom(workspace, user, body[id], 'edit-room');
      if (!workspace.permissions.allows('create-team', user)) throw notAllowed();
      // Each family converts only its own kind: `groups.convertToTeam` refuses a room of type c.
      if (room.t !== (family === 'channels' ? 'c' : 'p') || room.prid) throw refusedById('invalid-room');
      if (room.teamId) throw refusedById('room-already-on-team');
      // Has to come before `teamRecord`, which reads the new `teamId` from this same room.
      changeRoom(services, workspace, room, { teamId: randomId(), teamMain: true });
      return { team: teamRecord(room) };
    });
  }
}

/**
 * `_id` is the team's id and `roomId` the main room's; mixing them up breaks later lookups.
 */
export const teamRecord = ({ _id, teamId, t, name, u, ts, _updatedAt }: Room) => ({
  _id: teamId,
  name,
  type: t === 'p' ? 1 : 0,
  roomId: _id,
  createdBy: u,
  createdAt: ts,
  _updatedAt,
});

/** The main room of a team that the user may know of. */
export function findTeam(
  workspace: Workspace,
  user: User,
  { teamId, teamName }: Record<string, unknown>,
): Room {
  const { rooms, permissions } = workspace;
  // A given `teamId` wins, and `teamName` is then ignored.
  const team = rooms
    .all()
    .find((room) => room.teamMain && (teamId ? room.teamId === teamId : room.name === teamName));
  const isKnown = team && (rooms.mayRead(team._id, user) || permissions.allows('view-all-teams', user));
  // A team that is hidden from the user gets the same answer as one that does not exist, so the
  // error does not give it away.
  if (!isKnown) throw refusedById('team-does-not-exist');
  return team;
}
