/*
 * Ends memberships in teams and whole teams, together with the team rooms the request lists.
 * Leaving and being removed share one routine; deleting a team and turning it into a channel share
 * another. Both routines make their checks before the first change, so a refusal leaves everything
 * as it was.
 */
import { lastOwner, refusedById } from '../calls/errors';
import { withCode } from '../calls/second-factor';
import { endMembership, isLastOwner, removeRoom } from '../live/leaving';
import { changeRoom } from '../live/room-changes';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { requireDeletable } from './closing-rooms';
import type { Services } from './services';
import { managedTeam, releaseRoom } from './team-rooms';
import { findTeam } from './teams';

/** People who go from a team, and teams that end. Each takes along the rooms that were chosen. */
export function addTeamEndings(services: Services) {
  const { calls } = services;

  // Serves both for people who leave and for those taken out; by is whoever asked for it.
  const leave = (workspace: Workspace, team: Room, userId: string, chosen: unknown, by: User) => {
    const { rooms } = workspace;
    const own = rooms.membership(team._id, userId);
    if (!own) throw refusedById('member-does-not-exist');
    if (isLastOwner(workspace, own)) throw refusedById('last-owner-can-not-be-removed');
    // Chosen rooms the person isn't in are passed over without an error.
    const others = roomsIn(workspace, team, chosen).flatMap(({ _id }) => rooms.membership(_id, userId) ?? []);
    // Being the last owner of just one chosen room stops the whole request.
    if (others.some((subscription) => isLastOwner(workspace, subscription))) throw lastOwner();
    for (const subscription of [...others, own]) endMembership(services, workspace, subscription, by);
  };

  calls.rest(
    'POST teams.leave',
    withCode(({ workspace, user, body }) => {
      leave(workspace, findTeam(workspace, user, body), user._id, body.rooms, user);
    }),
  );

  calls.rest(
    'POST teams.removeMember',
    withCode(({ workspace, user, body }) => {
      const team = managedTeam(workspace, user, body, 'edit-team-member');
      leave(workspace, team, String(body.userId), body.rooms, user);
    }),
  );

  /** Deletes the chosen rooms; the others go on by themselves. */
  const breakUp = (workspace: Workspace, team: Room, chosen: unknown, user: User) => {
    const removed = roomsIn(workspace, team, chosen);
    // A loop of its own, so that one room that may not be deleted stops the call before any is
    // gone.
    for (const room of removed) requireDeletable(workspace, user, room);
    for (const room of removed) removeRoom(services, workspace, room);
    // Asked for again after the removals, so only the rooms that are left get released.
    for (const room of workspace.rooms.inTeam(team.teamId)) releaseRoom(services, workspace, room);
  };

  calls.rest(
    'POST teams.delete',
    withCode(({ workspace, user, body }) => {
      const team = managedTeam(workspace, user, body, 'delete-team');
      breakUp(workspace, team, body.roomsToRemove, user);
      removeRoom(services, workspace, team);
    }),
  );

  calls.rest('POST teams.convertToChannel', ({ workspace, user, body }) => {
    const team = managedTeam(workspace, user, body, 'convert-team');
    breakUp(workspace, team, body.roomsToRemove, user);
    // The main room itself stays, with its team marks taken off.
    changeRoom(services, workspace, team, { teamId: undefined, teamMain: undefined });
  });
}

function roomsIn({ rooms }: Workspace, { teamId }: Room, chosen: unknown = []): Room[] {
  // Anything but a list counts as no rooms chosen.
  const ids = Array.isArray(chosen) ? chosen : [];
  const found = rooms.inTeam(teamId).filter(({ _id }) => ids.includes(_id));
  // Each id must match a room of this team. Two ids with one match are refused, and so is the same
  // id given twice.
  if (found.length < ids.length) throw refusedById('invalid-room');
  return found;
}
