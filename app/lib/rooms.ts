import { encodePart } from './encodePart';
import { messageWords } from './messageWords';
import { id as readId } from './shapes';

/** "c" public channel, "p" private group, "d" direct messages, "l" omnichannel conversation. */
export type RoomType = 'c' | 'p' | 'd' | 'l';

/** What these functions read, of a stored room as well as of one the server sent. */
export type RoomNaming = {
  rid?: string;
  t?: string;
  name?: string | null;
  fname?: string | null;
  /** Set on a discussion: the room it belongs to. */
  prid?: string | null;
  uids?: string[] | null;
  usernames?: string[] | null;
};

/** What the server calls a team's kind. */
export const TEAM_TYPE = { PUBLIC: 0, PRIVATE: 1 } as const;

type Settings = Record<string, unknown>;

const API_TYPES = { c: 'channels', p: 'groups', d: 'im', l: 'channels' } as const;

/** The family of REST endpoints that serves a type of room. */
export const roomTypeToApiType = (t: RoomType) => API_TYPES[t];

export const isGroupChat = ({ uids, usernames }: Pick<RoomNaming, 'uids' | 'usernames'>) =>
  (uids?.length ?? 0) > 2 || (usernames?.length ?? 0) > 2;

export const isRead = (room: {
  open?: boolean | null;
  archived?: boolean | null;
  unread?: number | null;
  alert?: boolean | null;
}) => !(room.open === true && room.archived !== true && ((room.unread ?? 0) > 0 || room.alert === true));

/** The other member of a conversation between two; oneself in the conversation with oneself. */
export const getUidDirectMessage = (
  room: RoomNaming | null | undefined,
  ownId: string | undefined,
): string | undefined => {
  if (!room || isGroupChat(room)) {
    return undefined;
  }
  if (room.uids?.length) {
    return room.uids.find((uid) => uid !== ownId) ?? ownId;
  }
  // The id of such a room is made of both members' ids.
  return room.t === 'd' && room.rid ? room.rid.replace(ownId ?? '', '').trim() : undefined;
};

export const getRoomTitle = (room: RoomNaming, settings: Settings, ownUsername?: string): string => {
  if (isGroupChat(room) && !room.name) {
    return (room.usernames ?? [])
      .filter((username) => username !== ownUsername)
      .sort((a, b) => a.localeCompare(b))
      .join(', ');
  }
  const prefersFullName =
    room.t === 'd' ||
    Boolean(settings.UI_Allow_room_names_with_special_chars) ||
    Boolean(room.prid) ||
    Boolean(settings.UI_Use_Real_Name);
  return (prefersFullName && room.fname) || room.name || '';
};

/** The key under which the server draws or keeps the room's picture. */
export const getRoomAvatar = (room: RoomNaming): string => {
  if (isGroupChat(room)) {
    const usernames = room.usernames ?? [];
    return `${room.uids?.length ?? usernames.length}${usernames.join(',')}`;
  }
  return (room.prid ? room.fname : room.name) ?? '';
};

export const getSenderName = (user: { name?: string; username?: string }, settings: Settings) =>
  (Boolean(settings.UI_Use_Real_Name) && user.name) || user.username;

/** The word for each type of room in links and paths. */
export const LINK_KINDS: Record<string, string> = { c: 'channel', p: 'group', d: 'direct', l: 'channels' };

/** In the text of a message, a bracket would end the link before it is over. */
const encodeLinkPart = (text: string) =>
  encodePart(text).replace(/[()]/g, (bracket) => (bracket === '(' ? '%28' : '%29'));

export const getPermalinkMessage = (server: string, room: RoomNaming, messageId: string) => {
  const name = encodeLinkPart((isGroupChat(room) ? room.rid : room.name) ?? '');
  return `${server}/${LINK_KINDS[room.t ?? ''] ?? 'channel'}/${name}?msg=${encodeLinkPart(messageId)}`;
};

/** The id of the message that a link leads to. */
export function findMessageId(link: string): string | null {
  try {
    return readId(new URL(link).searchParams.get('msg')) ?? null;
  } catch {
    return null;
  }
}

/** Whether one of the two in a conversation has blocked the other. */
export const isBlocked = (
  room: { t?: string; blocked?: boolean | null; blocker?: boolean | null } | null | undefined,
) => room?.t === 'd' && Boolean(room.blocked || room.blocker);

/** What a thread is called: the text it began with, or the title of what was sent without text. */
export const makeThreadName = ({
  msg,
  t,
  blocks,
  attachments,
}: {
  msg?: string | null;
  t?: unknown;
  blocks?: unknown;
  attachments?: Record<string, unknown>[];
}): string | undefined => {
  const title = messageWords({ msg, t, blocks }) || attachments?.[0]?.title;
  return typeof title === 'string' ? title : undefined;
};
