/*
 * Gives and takes roles by REST calls, and mutes and unmutes by two methods. The handlers run
 * alike: managedRoom finds the room for the right in question, findMember finds the person's
 * subscription, and a comparison settles whether there is anything to change. Then the change is
 * made, and post puts a typed message about it into the room.
 */
import { managedRoom, openFamilies, requireType } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import { withCode } from '../calls/second-factor';
import { isLastOwner } from '../live/leaving';
import { post } from '../live/posting';
import { changeRoom } from '../live/room-changes';
import type { Room, Subscription } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/** What members may do in a room: their roles there, and whether they may write. */
export function addMemberRights(services: Services) {
  const { calls, news } = services;

  for (const [family, type] of openFamilies) {
    for (const role of ['owner', 'moderator', 'leader']) {
      for (const verb of ['add', 'remove']) {
        // For "add" and "owner" the call is named addOwner: "O" from role[0], then "wner" from
        // slice(1).
        calls.rest(
          `POST ${family}.${verb}${role[0]?.toUpperCase()}${role.slice(1)}`,
          withCode(({ workspace, user, body }) => {
            const room = managedRoom(workspace, user, body.roomId, `set-${role}`);
            requireType(room, type);
            const member = findMember(workspace, room, String(body.userId));
            const isAdded = verb === 'add';
            // Refuses what would change nothing: adding a role that is held (true === true) or
            // removing one that is not (false === false).
            if (member.roles.includes(role) === isAdded) {
              throw new CallError(
                `error-user-${isAdded ? 'already' : 'not'}-${role}`,
                `User is ${isAdded ? 'already' : 'not'} ${role}`,
              );
            }
            // Only taking away ownership can leave a room without an owner, so the other roles
            // skip this check.
            if (!isAdded && role === 'owner' && isLastOwner(workspace, member)) {
              throw new CallError(
                'error-remove-last-owner',
                'This is the last owner. Please set a new owner before removing this one.',
              );
            }
            // A new list is built, with an added role at its end: ["leader"] becomes ["leader",
            // "owner"].
            const others = member.roles.filter((held) => held !== role);
            member.roles = isAdded ? [...others, role] : others;
            news.subscription(member);
            const t = isAdded ? 'subscription-role-added' : 'subscription-role-removed';
            post(services, workspace, room, user, { t, msg: member.u.username, role });
          }),
        );
      }
    }
  }

  for (const [method, isMuted] of [
    ['muteUserInRoom', true],
    ['unmuteUserInRoom', false],
  ] as const) {
    calls.method(
      method,
      withCode(({ workspace, user }, given) => {
        const { rid, username } = asRecord(given);
        const room = managedRoom(workspace, user, rid, 'mute-user');
        if (room.t === 'd')
          throw new CallError('error-invalid-room-type', 'Nobody is muted in direct messages');
        const { u } = findMember(workspace, room, workspace.users.named(String(username))?._id);
        const { muted = [] } = room;
        // Muting the muted, or unmuting somebody who is not, ends quietly without a message,
        // whereas the role calls above throw.
        if (muted.includes(u.username) === isMuted) return;
        // The list holds user names, not ids, and requireWritable looks them up by name too.
        const others = muted.filter((name) => name !== u.username);
        changeRoom(services, workspace, room, { muted: isMuted ? [...others, u.username] : others });
        post(services, workspace, room, user, {
          t: isMuted ? 'user-muted' : 'user-unmuted',
          msg: u.username,
        });
      }),
    );
  }
}

/**
 * Throws when there is no such member, so callers can use the result unchecked.
 */
function findMember({ rooms }: Workspace, { _id }: Room, userId = ''): Subscription {
  const member = rooms.membership(_id, userId);
  if (member) return member;
  throw new CallError('error-user-not-in-room', 'User is not in this room');
}
