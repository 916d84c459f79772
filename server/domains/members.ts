/*
 * Tells who belongs to a room and adds people to it. The reading calls begin with readableRoom and
 * work on the room's subscriptions; a broadcast room asks a further right for its member list.
 * Adding checks the caller's rights and all the names first, then passes the newcomers one by one
 * to beginMembership.
 */
import { families, isAllowed, openFamilies, readableRoom, requireFamily, requireType } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { asRecord } from '../calls/params';
import { withCode } from '../calls/second-factor';
import { beginMembership } from '../live/joining';
import { publicRecord } from '../workspace/user-records';
import type { Services } from './services';

/** Who belongs to a room, and who comes to belong to it. */
export function addMembers(services: Services) {
  const { calls } = services;

  for (const [family, type] of families) {
    calls.rest(`GET ${family}.counters`, ({ workspace, user, query }) => {
      const room = readableRoom(workspace, user, query.get('roomId'));
      requireFamily(room, type);
      // The reader may be no member. Then joined is false and the personal figures are null, but
      // the room's own numbers are still told.
      const own = workspace.rooms.membership(room._id, user._id);
      return {
        joined: own !== undefined,
        members: room.usersCount,
        msgs: room.msgs,
        latest: room.lm ?? null,
        unreads: own?.unread ?? null,
        unreadsFrom: own?.ls ?? null,
        userMentions: own?.userMentions ?? null,
      };
    });
  }

  for (const [family, type] of openFamilies) {
    /** Of those who hold any. */
    calls.rest(`GET ${family}.roles`, ({ workspace, user, query }) => {
      const room = readableRoom(workspace, user, query.get('roomId'));
      requireType(room, type);
      const holders = workspace.rooms.subscriptionsIn(room._id).filter(({ roles }) => roles.length > 0);
      // Four fields are picked out, which keeps personal ones such as unread counts from other
      // readers.
      return { roles: holders.map(({ _id, rid, u, roles }) => ({ _id, rid, u, roles })) };
    });
  }

  /** By user name; without "all" only those who are there. */
  calls.method('getUsersOfRoom', ({ workspace, user }, rid, all, paging) => {
    const { rooms, users } = workspace;
    const room = readableRoom(workspace, user, rid);
    if (room.broadcast && !isAllowed(workspace, user, room, 'view-broadcast-member-list')) throw notAllowed();
    const { skip, limit } = asRecord(paging);
    const first = Number(skip) || 0;
    // A subscription whose user is not found yields an empty list and so drops out.
    const members = rooms
      .subscriptionsIn(room._id)
      .flatMap(({ u }) => users.get(u._id) ?? [])
      .filter(({ status }) => all === true || status !== 'offline')
      .sort((a, b) => (a.username < b.username ? -1 : 1));
    // With skip 10 and limit 5 this is slice(10, 15). Without a positive limit the end is
    // undefined, and all the rest comes. The total counts the members after the status filter but
    // before this cut.
    const records = members.slice(first, Number(limit) > 0 ? first + Number(limit) : undefined);
    return { total: members.length, records: records.map(publicRecord) };
  });

  calls.method(
    'addUsersToRoom',
    withCode(({ workspace, user }, given) => {
      const { rid, users: names } = asRecord(given);
      const room = readableRoom(workspace, user, rid);
      if (room.t === 'd') {
        throw new CallError('error-cant-invite-for-direct-room', "Can't invite user to direct rooms");
      }
      const isMember = workspace.rooms.membership(room._id, user._id) !== undefined;
      // Either right is enough. The second depends on the type, such as add-user-to-any-c-room
      // where t is "c", and asks for no membership.
      const mayAdd =
        (isMember && isAllowed(workspace, user, room, 'add-user-to-joined-room')) ||
        isAllowed(workspace, user, room, `add-user-to-any-${room.t}-room`);
      if (!mayAdd) throw notAllowed();
      // All names are looked up before anybody is added, so a single unknown name stops the call
      // with the room unchanged. Names that are no list count as none and are refused below.
      const added = (Array.isArray(names) ? names : []).map((name) => {
        const found = workspace.users.named(String(name));
        if (!found) throw new CallError('error-invalid-username', `There is no user "${name}"`);
        return found;
      });
      if (added.length === 0) throw new CallError('error-invalid-arguments', 'Nobody is to be added');
      for (const newcomer of added) beginMembership(services, workspace, room, newcomer, user);
      return true;
    }),
  );
}
