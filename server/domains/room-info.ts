import { readableRoom, requireFamily } from '../calls/access';
import { CallError, refusedById } from '../calls/errors';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { page } from './paging';
import type { Services } from './services';

/** Kinds under which the app lists rooms, each with its own tab. */
const kinds: Record<string, (room: Room) => boolean> = {
  direct: ({ t }) => t === 'd',
  team: ({ teamMain }) => teamMain === true,
  channel: ({ t, teamMain, prid }) => (t === 'c' || t === 'p') && !teamMain && !prid,
};

export function addRoomInfo({ calls }: Services) {
  calls.rest('GET rooms.info', ({ workspace, user, query }) => {
    const room = workspace.rooms.get(query.get('roomId') ?? '');
    // Whoever sees a private room in a list is told that it is one.
    if (room && !workspace.rooms.mayRead(room._id, user)) throw refusedById('not-allowed');
    return { room: asked(workspace, user, query) };
  });
  calls.rest('GET channels.info', ({ workspace, user, query }) => ({
    channel: asked(workspace, user, query, 'c'),
  }));
  calls.rest('GET groups.info', ({ workspace, user, query }) => ({
    group: asked(workspace, user, query, 'p'),
  }));

  /** The caller's rooms of one kind, the liveliest first. */
  calls.rest('GET rooms.list', ({ workspace: { rooms }, user, query }) => {
    const fits = Object.entries(kinds).find(([name]) => name === query.get('roomType'))?.[1];
    if (!fits) throw new CallError('error-invalid-params', 'The room type is one of direct, team, channel');
    const joined = rooms.subscriptionsOf(user._id).flatMap(({ rid }) => rooms.get(rid) ?? []);
    const { part, ...numbers } = page(joined.filter(fits).sort(byActivity), query);
    return { rooms: part, ...numbers };
  });

  /** Project groups that a user has made. Of those closed to the caller only the label is shown. */
  calls.rest('GET channels.list.by.uid', ({ workspace: { rooms }, user, query }) => {
    const made = rooms.all().filter((room) => room.u._id === query.get('userId') && kinds.channel?.(room));
    const channels = made.sort(byActivity).map((room) => {
      const { _id, t, name, fname, usersCount } = room;
      return rooms.mayRead(_id, user) ? room : { _id, t, name, fname, usersCount };
    });
    return { channels, total: channels.length };
  });
}

function asked(workspace: Workspace, user: User, query: URLSearchParams, type?: Room['t']): Room {
  const id = query.get('roomId') ?? workspace.rooms.named(query.get('roomName') ?? '')?._id;
  const room = readableRoom(workspace, user, id);
  if (type) requireFamily(room, type);
  return room;
}

const byActivity = (a: Room, b: Room) => (b.lm ?? b.ts).getTime() - (a.lm ?? a.ts).getTime();
