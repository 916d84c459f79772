import type { LastMessage } from '@/database';
import type { RoomNaming } from '@/lib/rooms';
import type { Unread } from '@/screens/shared/unreadColors';

/** What a row shows of a stored room, or of a room or person that was only found. */
export type RoomItem = RoomNaming &
  Unread & {
    rid: string;
    f?: boolean | null;
    open?: boolean | null;
    archived?: boolean | null;
    alert?: boolean | null;
    hideUnreadStatus?: boolean | null;
    teamMain?: boolean | null;
    avatarETag?: string | null;
    roomUpdatedAt?: Date | null;
    lastMessage?: LastMessage | null;
    /** Known to the server only; a person then comes with the own id and user name. */
    search?: boolean;
    _id?: string;
    username?: string;
  };
