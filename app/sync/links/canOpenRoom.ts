/*
 * Finds the room behind a link's parameters. The subscription stored on the device comes first and
 * is answered as it stands. Only without one, and with a path, is the server asked, by id if the
 * link gives one, else by the kind and name in the path. That answer is then brought into the
 * shape of a stored room.
 */
import { LINK_KINDS } from '@/lib/rooms';
import { id as readId } from '@/lib/shapes';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import type { LinkParams } from '@/store/types';

import type { ServerContext } from '../context';
import type { RoomItem } from '../rooms/goRoom';
import { getSubscriptionByRoomId } from '../rooms/lookups';

/**
 * Turned around, from kind to type, so that the first part of a path gives the room's type.
 */
const TYPES = Object.fromEntries(Object.entries(LINK_KINDS).map(([type, kind]) => [kind, type]));

function splitPath(path = '') {
  const [kind = '', name = ''] = path.split('/');
  return { kind, name };
}

/** The links of a conference hold the server's id and the room's. */
function findRoomId({ rid, path = '', isCall }: LinkParams): string {
  // With prefix `p` and server id `u`, the call path `pur1?jwt=a` gives `r1`.
  if (rid || !isCall) return rid ?? '';
  const { Jitsi_URL_Room_Prefix, uniqueID } = store.getState().settings;
  return path.replace(`${Jitsi_URL_Room_Prefix ?? ''}${uniqueID ?? ''}`, '').replace(/\?.*$/s, '');
}

/** The room of a link, if the user has it. Needs no connection. */
export async function findOwnRoom(
  context: ServerContext,
  params: LinkParams,
): Promise<(RoomItem & { rid: string }) | undefined> {
  const stored = await getSubscriptionByRoomId(context, findRoomId(params));
  if (!stored) return undefined;
  const { rid, t, name, fname, prid, uids, usernames } = stored;
  return { rid, t, name, fname, prid, uids, usernames };
}

const isOpenAlready = (failure: unknown) =>
  failure instanceof Refusal && String(failure.told.error).includes('is already open');

async function askServer({ client }: ServerContext, params: LinkParams): Promise<RoomItem | undefined> {
  const rid = findRoomId(params);
  const { kind, name } = splitPath(params.path);
  if (kind === 'group') {
    await client.openGroup(rid ? { roomId: rid } : { roomName: name }).catch((failure) => {
      // A group that is open already can be used like one just opened; other failures end in the
      // catch of `canOpenRoom`.
      if (!isOpenAlready(failure)) throw failure;
    });
  }
  if (rid) return { rid };
  if (kind === 'direct') return (await client.createDirectMessage(name)).room;
  if (kind === 'group') return (await client.findGroupByName(name)).group;
  return kind === 'channel' ? (await client.findChannelByName(name)).channel : undefined;
}

/** The room that a link names, also one that the user is not in. Answers nothing when there is no way into it. */
export async function canOpenRoom(context: ServerContext, params: LinkParams): Promise<RoomItem | undefined> {
  try {
    const own = await findOwnRoom(context, params);
    if (own || !params.path) return own;
    const room = (await askServer(context, params)) as (RoomItem & { _id?: string }) | undefined;
    const rid = readId(room?.rid ?? room?._id);
    const { kind, name } = splitPath(params.path);
    // The path's name and type come before the spread, so what the server says of the room wins
    // over them.
    return rid ? { name, t: TYPES[kind], ...room, rid } : undefined;
  } catch {
    return undefined;
  }
}
