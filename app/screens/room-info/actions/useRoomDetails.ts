/*
 * Puts together a room's details from the local database, the navigation parameters and up to four
 * questions to the server. Each question gets undefined as its key where it doesn't apply, so the
 * room's type and what is already known decide what is asked.
 */
import type { RoomType } from '@/client/operations/types';
import { SubscriptionRecord } from '@/database';
import { getUidDirectMessage } from '@/lib/rooms';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';

import { useStoredRoom } from '../storedRoom';
import type { KnownRoom, RoomInfoParams } from '../types';

/** The room as the user has it, or as the server describes it, with what only the server knows. */
export function useRoomDetails({ rid, t, room: given, member: knownMember }: RoomInfoParams) {
  const { room: read, isRead } = useStoredRoom(rid);
  // A record handed over by the previous screen bridges the time until the database has been read;
  // after that the database wins, even if it holds nothing.
  const stored = isRead || !(given instanceof SubscriptionRecord) ? read : given;
  const ownId = useAppSelector((state) => getUserSelector(state).id);
  const type = (stored?.t ?? t ?? given?.t ?? 'c') as RoomType;
  const isDirect = type === 'd';
  const isVisitors = type === 'l';

  const { answer: info } = useAnswer(
    isRead && !stored && !isDirect && !isVisitors ? rid : undefined,
    ({ client }) => client.getChannelInfo(rid),
  );
  const { answer: counters } = useAnswer(isDirect ? undefined : rid, ({ client }) =>
    client.getRoomCounters(rid, type),
  );

  // Later spreads win: the server's description overrides what was given, and rid and t override
  // both.
  const described: KnownRoom = { ...given, ...(info?.channel as KnownRoom | undefined), rid, t: type };
  const room = stored ?? described;
  const memberId = isDirect ? getUidDirectMessage(room, ownId) : undefined;
  const { answer: found } = useAnswer(knownMember?._id ? undefined : memberId, ({ client }) =>
    client.getUserInfo(memberId!),
  );

  const { answer: routing } = useAnswer(isVisitors ? rid : undefined, ({ client }) =>
    client.getRoutingConfig(),
  );

  // Direct conversations have no counters, so joined falls back to having a stored or given room.
  return {
    canReturn: routing?.returnQueue === true,
    room,
    stored,
    joined: counters?.joined ?? (Boolean(stored) || (isDirect && Boolean(given))),
    membersCount: counters?.members ?? 0,
    memberId,
    member: knownMember?._id ? knownMember : found?.user,
  };
}
