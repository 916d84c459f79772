/*
 * Builds the requests that create, find, join, change and leave rooms, and sends them through the
 * transport given as first argument. Nothing is kept between calls. Where the endpoint depends on
 * the kind of room, it comes from `roomTypeToApiType` or from a test in the function itself.
 * Replies are handed on as they arrive, except that new conversations get their id settled and the
 * two lookups by id go through `checked`; these reject when the reply is of no use.
 */
import { roomTypeToApiType } from '@/lib/rooms';
import type { NewDiscussion } from '@/store/types';
import type { Transport } from '../types';
import { CREATION_LIMIT } from './creationLimit';
import { checked, readRoom } from './shapes';
import type { NewRoom, RoomType, ServerRoom, Success } from './types';

type NewChannel = NewRoom & { teamId?: string };

/**
 * `type` is true for a private room, which makes it a group, and the reply type leaves both
 * `group` and `channel` optional to suit either endpoint. `users` goes out as `members`. A missing
 * or empty `teamId` is left out of `extraData` instead of being sent as undefined.
 */
export const createChannel = (
  transport: Transport,
  { name, users, type, readOnly, broadcast, encrypted, teamId }: NewChannel,
) =>
  transport.post<Success & { channel?: ServerRoom; group?: ServerRoom }>(
    type ? 'groups.create' : 'channels.create',
    {
      name,
      members: users,
      readOnly,
      extraData: { broadcast, encrypted, ...(teamId ? { teamId } : {}) },
    },
    CREATION_LIMIT,
  );

/** Servers name the conversation by either of two fields. One without a name can't be opened. */
async function createConversation(
  transport: Transport,
  people: { username: string } | { usernames: string },
) {
  const { room } = await transport.post<Success & { room?: Partial<ServerRoom> }>(
    'im.create',
    people,
    CREATION_LIMIT,
  );
  // `||` also passes over an empty `_id`, and `?.` lets a reply without a room end in the error
  // below instead of a TypeError.
  const id = room?._id || room?.rid;
  if (!id) throw new Error('The server named no conversation');
  // The id comes after the spread so that it wins over whatever the server put in either field.
  // Callers may then use `_id` or `rid` alike. The kind is 'd' for a group chat too, since it is a
  // direct conversation among several people.
  return { room: { ...room, _id: id, rid: id, t: 'd' as const } };
}

/** Answers the existing conversation with that user where there is one. */
export const createDirectMessage = (transport: Transport, username: string) =>
  createConversation(transport, { username });

/**
 * The endpoint takes one text and not a list: ['li.lei', 'han.mei'] goes out as 'li.lei,han.mei'.
 */
export const createGroupChat = (transport: Transport, usernames: string[]) =>
  createConversation(transport, { usernames: usernames.join(',') });

export const createDiscussion = (
  transport: Transport,
  { prid, pmid, t_name, reply, users, encrypted }: NewDiscussion,
) =>
  transport.post<Success & { discussion: ServerRoom & { rid: string } }>(
    'rooms.createDiscussion',
    { prid, pmid, t_name, reply, users, encrypted },
    CREATION_LIMIT,
  );

/**
 * A private group is joined through a method that takes the id alone, so `joinCode` is dropped
 * there. Every other kind goes to the channel endpoint. The two replies have nothing in common
 * that is relied on, hence `unknown`.
 */
export const joinRoom = (
  transport: Transport,
  roomId: string,
  joinCode: string | null | undefined,
  t: RoomType,
): Promise<unknown> =>
  t === 'p'
    ? transport.methodCallWrapper('joinRoom', roomId)
    : transport.post('channels.join', { roomId, joinCode });

/**
 * The prefix follows the kind: 'p' gives groups.leave and 'd' gives im.leave. `deleteRoom`,
 * `hideRoom` and `getRoomCounters` form their endpoints the same way, so a change to the mapping
 * reaches all four.
 */
export const leaveRoom = (transport: Transport, roomId: string, t: RoomType) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.leave`, { roomId });

export const deleteRoom = (transport: Transport, roomId: string, t: RoomType) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.delete`, { roomId });

/**
 * Hiding is called closing by the server; `openGroup` undoes it for a group.
 */
export const hideRoom = (transport: Transport, roomId: string, t: RoomType) =>
  transport.post<Success>(`${roomTypeToApiType(t)}.close`, { roomId });

export const toggleFavorite = (transport: Transport, roomId: string, favorite: boolean) =>
  transport.post<Success>('rooms.favorite', { roomId, favorite });

/**
 * `markUnread` is the state wanted, not the present one. The two endpoints name the room
 * differently, `roomId` for unread and `rid` for read, so the bodies can't be merged.
 */
export const toggleRead = (transport: Transport, markUnread: boolean, roomId: string) =>
  markUnread
    ? transport.post<Success>('subscriptions.unread', { roomId })
    : transport.post<Success>('subscriptions.read', { rid: roomId });

/**
 * Every field is optional and `saveRoomSettings` passes the object on unchanged. Give only what is
 * to change, and keep a null avatar apart from one left out.
 */
type RoomSettings = {
  roomName?: string;
  /** An image as a data URL; null takes the picture away. */
  roomAvatar?: string | null;
  roomDescription?: string;
  roomTopic?: string;
  roomAnnouncement?: string;
  roomType?: 'c' | 'p';
  readOnly?: boolean;
  reactWhenReadOnly?: boolean;
  systemMessages?: string[];
  joinCode?: string;
  encrypted?: boolean;
};

export const saveRoomSettings = (transport: Transport, rid: string, settings: RoomSettings) =>
  transport.methodCallWrapper<{ result?: boolean }>('saveRoomSettings', rid, settings);

export const saveNotificationSettings = (
  transport: Transport,
  roomId: string,
  notifications: Record<string, string>,
) => transport.post<Success>('rooms.saveNotification', { roomId, notifications });

/**
 * Rejects when the reply has no room that `readRoom` accepts, so callers can rely on `room` being
 * there.
 */
export const getRoomInfo = (transport: Transport, roomId: string) =>
  transport.get<Success & { room: ServerRoom }>('rooms.info', { roomId }).then(checked({ room: readRoom }));

export const getChannelInfo = (transport: Transport, roomId: string) =>
  transport
    .get<Success & { channel: ServerRoom }>('channels.info', { roomId })
    .then(checked({ channel: readRoom }));

/** By its id, or by its name where a link tells no more. */
type RoomReference = { roomId: string } | { roomName: string };

/** Puts a group that the user has closed back into their list. */
export const openGroup = (transport: Transport, group: RoomReference) =>
  transport.post<Success>('groups.open', group);

/**
 * Unlike `getChannelInfo`, this asks the same endpoint by name and doesn't check the reply, so
 * `channel` may be missing and callers have to allow for that.
 */
export const findChannelByName = (transport: Transport, roomName: string) =>
  transport.get<Success & { channel?: ServerRoom }>('channels.info', { roomName });

export const findGroupByName = (transport: Transport, roomName: string) =>
  transport.get<Success & { group?: ServerRoom }>('groups.info', { roomName });

export const getRoomCounters = (transport: Transport, roomId: string, t: RoomType) =>
  transport.get<Success & { members: number; joined: boolean }>(`${roomTypeToApiType(t)}.counters`, {
    roomId,
  });

/** Keeps the server from ending a video call that is still going on. */
export const updateJitsiTimeout = (transport: Transport, roomId: string) =>
  transport.post<Success>('video-conference/jitsi.update-timeout', { roomId });
