/*
 * Creates channels, groups and teams over REST. Each call checks the permission, reads name, kind
 * and members from the body, and leaves the creation to openRoom, so a refusal comes before any
 * room exists. A team is itself a room, marked as `teamMain`, and rooms created inside it share
 * its `teamId`.
 */
import { managedRoom, openFamilies } from '../calls/access';
import { CallError, notAllowed, refusedById } from '../calls/errors';
import { asRecord } from '../calls/params';
import { withCode } from '../calls/second-factor';
import { openRoom } from '../live/room-changes';
import { randomId } from '../workspace/ids';
import { findNamesake, readRoomName } from '../workspace/room-names';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';
import { findTeam, teamRecord } from './teams';

export function addCreatingRooms(services: Services) {
  const { calls } = services;

  // One call per pair, with the type also picking the permission: type "c" asks for `create-c`.
  for (const [family, type] of openFamilies) {
    calls.rest(
      `POST ${family}.create`,
      withCode(({ workspace, user, body }) => {
        if (!workspace.permissions.allows(`create-${type}`, user)) throw notAllowed();
        const extra = asRecord(body.extraData);
        const team = extra.teamId ? findTeam(workspace, user, extra) : undefined;
        // Called for its check alone: the caller needs the right to add rooms in the main room of
        // the team.
        if (team) managedRoom(workspace, user, team._id, 'add-team-channel');
        const room = openRoom(services, workspace, user, usersIn(workspace, body.members), {
          ...readRoomName(workspace.rooms, body.name),
          ...readKind(type, body.readOnly, extra),
          ...(team && { teamId: team.teamId }),
        });
        return { [type === 'c' ? 'channel' : 'group']: room };
      }),
    );
  }

  calls.rest(
    'POST teams.create',
    withCode(({ workspace, user, body }) => {
      if (!workspace.permissions.allows('create-team', user)) throw notAllowed();
      // Looked up before the name is read for the room, so that the refusal can tell a team of
      // that name from a room.
      const namesake = findNamesake(workspace.rooms, String(body.name ?? ''));
      if (namesake) throw refusedById(`${namesake.teamMain ? 'team' : 'room'}-name-already-exists`);
      const { readOnly, extraData } = asRecord(body.room);
      const room = openRoom(services, workspace, user, usersIn(workspace, body.users ?? body.members), {
        ...readRoomName(workspace.rooms, body.name),
        ...readKind(body.type === 1 ? 'p' : 'c', readOnly, asRecord(extraData)),
        teamId: randomId(),
        teamMain: true,
      });
      return { team: teamRecord(room) };
    }),
  );
}

/** Those that there are: a name that nobody bears is passed over. */
export function usersIn({ users }: Workspace, given: unknown = []): User[] {
  // Leaving the list out means nobody, but null is refused, as the default stands in for undefined
  // only.
  if (!Array.isArray(given)) throw new CallError('error-invalid-params', 'The users come as a list of names');
  return given.flatMap((name) => users.named(String(name)) ?? []);
}

function readKind(
  t: Room['t'],
  readOnly: unknown,
  { broadcast, encrypted }: Record<string, unknown>,
): Pick<Room, 't' | 'ro' | 'broadcast' | 'encrypted'> {
  // Only a literal true counts. Broadcast makes the room read-only whatever `readOnly` says, and
  // encryption is taken up for type "p" alone.
  const isBroadcast = broadcast === true;
  return {
    t,
    ro: isBroadcast || readOnly === true,
    ...(isBroadcast && { broadcast: true }),
    ...(encrypted === true && t === 'p' && { encrypted: true }),
  };
}
