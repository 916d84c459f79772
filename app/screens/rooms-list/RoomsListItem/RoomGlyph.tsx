import { getUidDirectMessage, isGroupChat } from '@/lib/rooms';
import { RoomTypeGlyph } from '@/screens/shared/RoomTypeGlyph';
import { useAskedPresence } from '@/screens/shared/useAskedPresence';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { RoomItem } from './RoomItem';

/** The kind of a room, or the presence of the one person it is shared with. Only this follows who comes and goes. */
export function RoomGlyph({ room }: { room: RoomItem }) {
  const ownId = useAppSelector((state) => getUserSelector(state).id);
  const connected = useAppSelector((state) => state.meteor.connected);
  const isGroup = isGroupChat(room);
  const personId = room.search ? room._id : getUidDirectMessage(room, ownId);
  const partner = room.t === 'd' && !isGroup ? personId : undefined;
  const status = useAppSelector(({ activeUsers }) => partner && activeUsers[partner]?.status);

  useAskedPresence(partner);

  return (
    <RoomTypeGlyph
      type={room.prid ? 'discussion' : room.t}
      isGroupChat={isGroup}
      teamMain={room.teamMain}
      status={(connected && status) || 'loading'}
    />
  );
}
