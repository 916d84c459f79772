/*
 * Makes invite links, tells whether one still works, and lets people in by them. Invites are kept
 * in workspace.invites under their token, and all three calls judge them by isValid, so that a
 * link shown as valid is also one that can be used, as long as nothing changes in between.
 */
import { joinedRoom, managedRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { requireText } from '../calls/params';
import { beginMembership } from '../live/joining';
import { randomId } from '../workspace/ids';
import type { Invite, Workspace } from '../workspace/workspace';
import type { Services } from './services';

const DAY = 24 * 60 * 60 * 1000;
const DAYS = [0, 1, 7, 15, 30];
const USES = [0, 1, 5, 10, 25, 50, 100];

/** Links by which people come into a room that they could not find or open. */
export function addInvites(services: Services) {
  const { calls } = services;

  calls.rest('POST findOrCreateInvite', ({ workspace, user, body, origin }) => {
    const { room } = joinedRoom(workspace, user, requireText(body, 'rid'));
    if (room.t === 'd') {
      throw new CallError('error-cant-invite-for-direct-room', "Can't invite user to direct rooms");
    }
    managedRoom(workspace, user, room._id, 'create-invite-links');
    // Values outside the lists fall back to one day and unlimited uses. The comparison is strict,
    // so the text '7' gives 1 as well.
    const days = oneOf(DAYS, body.days, 1);
    const maxUses = oneOf(USES, body.maxUses, 0);
    // Asking again with the same choices gives the user's earlier link while it works, with its
    // uses and its expiry as they stand. An expired or used-up one is passed over, and a new one
    // made.
    const known = [...workspace.invites.values()].find(
      (invite) =>
        invite.rid === room._id &&
        invite.userId === user._id &&
        invite.days === days &&
        invite.maxUses === maxUses &&
        isValid(workspace, invite),
    );
    const createdAt = new Date();
    const invite: Invite = known ?? {
      _id: randomId().slice(0, 6),
      rid: room._id,
      userId: user._id,
      days,
      maxUses,
      uses: 0,
      createdAt,
      expires: days > 0 ? new Date(createdAt.getTime() + days * DAY) : null,
    };
    workspace.invites.set(invite._id, invite);
    // It opens the app that this server serves. Links name their server without a scheme.
    const query = new URLSearchParams({ host: new URL(origin).host, path: `invite/${invite._id}` });
    return { ...invite, url: `${origin}/invite?${query}` };
  });

  /** Open to everyone, as invited people may have no account yet. */
  calls.openRest('POST validateInviteToken', ({ workspace, body }) => ({
    valid: isValid(workspace, workspace.invites.get(String(body.token))),
  }));

  calls.rest('POST useInviteToken', ({ workspace, user, body }) => {
    const invite = workspace.invites.get(requireText(body, 'token'));
    const room = workspace.rooms.get(invite?.rid ?? '');
    if (!invite || !room || !isValid(workspace, invite)) {
      throw new CallError('error-invalid-token', 'The invite token is invalid.');
    }
    // Members who open the link again use nothing up; they just get the room.
    if (!workspace.rooms.membership(room._id, user._id)) {
      invite.uses += 1;
      beginMembership(services, workspace, room, user);
    }
    const { _id: rid, t, name, fname, prid } = room;
    return { room: { rid, t, name, fname, prid } };
  });
}

const oneOf = (allowed: number[], value: unknown, otherwise: number) =>
  allowed.find((number) => number === value) ?? otherwise;

/**
 * Zero uses means no limit, and no expiry means for good. With maxUses 5 the link works while uses
 * is 0 to 4, and the fifth person to join ends it. It also ends with its room.
 */
const isValid = ({ rooms }: Workspace, invite?: Invite): boolean =>
  invite !== undefined &&
  rooms.get(invite.rid) !== undefined &&
  (!invite.expires || invite.expires > new Date()) &&
  (invite.maxUses === 0 || invite.uses < invite.maxUses);
