import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';

import type { RoomType, ServerRoom, ServerUser } from '@/client/operations/types';
import { SubscriptionRecord } from '@/database';
import { logError } from '@/lib/log';
import { getUidDirectMessage } from '@/lib/rooms';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';

import { useStoredRoom } from '../storedRoom';
import type { KnownRoom, RoomInfoParams } from '../types';

const COLUMNS = [
  'name',
  'fname',
  'topic',
  'roles',
  'broadcast',
  'blocker',
  'encrypted',
  'team_id',
  'team_main',
  'uids',
  'usernames',
];

type Client = ServerContext['client'];

/** What the server answers to a question, asked anew each time the screen comes to the front. */
function useAnswer<Answer>(ask: ((client: Client) => Promise<Answer>) | false, key: unknown) {
  const [context] = useState(getContext);
  const [answer, setAnswer] = useState<Answer>();
  const isAuthenticated = useAppSelector((state) => state.login.isAuthenticated);
  const isAsking = useIsFocused() && isAuthenticated && Boolean(ask);

  useEffect(() => {
    if (!isAsking || !ask || !context) return;
    let isWanted = true;
    ask(context.client).then((found) => isWanted && isCurrent(context) && setAnswer(() => found), logError);
    return () => {
      isWanted = false;
    };
    // The question is the same as long as its key is.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [context, isAsking, key]);

  return answer;
}

/** The room as the user has it, or as the server describes it, with what only the server knows. */
export function useRoomDetails({ rid, t, room: given, member: knownMember }: RoomInfoParams) {
  const { room: read, isRead } = useStoredRoom(rid, COLUMNS);
  const stored = isRead || !(given instanceof SubscriptionRecord) ? read : given;
  const ownId = useAppSelector((state) => getUserSelector(state).id);
  const type = (stored?.t ?? t ?? given?.t ?? 'c') as RoomType;
  const isDirect = type === 'd';

  const info = useAnswer<ServerRoom>(
    isRead && !stored && !isDirect && (async (client) => (await client.getChannelInfo(rid)).channel),
    rid,
  );
  const counters = useAnswer(!isDirect && ((client) => client.getRoomCounters(rid, type)), rid);

  const described: KnownRoom = { ...given, ...(info as KnownRoom | undefined), rid, t: type };
  const room = stored ?? described;
  const memberId = isDirect ? getUidDirectMessage(room, ownId) : undefined;
  const member = useAnswer<ServerUser>(
    !knownMember?._id &&
      memberId !== undefined &&
      (async (client) => (await client.getUserInfo(memberId)).user),
    memberId,
  );

  return {
    room,
    stored,
    joined: counters?.joined ?? (Boolean(stored) || (isDirect && Boolean(given))),
    membersCount: counters?.members ?? 0,
    memberId,
    member: knownMember?._id ? knownMember : member,
  };
}
