import { ROOM } from '../actionTypes';
import type { RoomInFront, RoomToLeave, TransferData } from '../types';

type RoomType = 'channel' | 'team';

export const subscribeRoom = (rid: string) => ({ type: ROOM.SUBSCRIBE, rid });
export const unsubscribeRoom = (rid: string) => ({ type: ROOM.UNSUBSCRIBE, rid });
/** Said by the navigators, of the screen in sight. */
export const setRoomInFront = (inFront: RoomInFront | null) => ({ type: ROOM.IN_FRONT, inFront });

/** `selected` names the rooms of a team that are left with it. */
export const leaveRoom = (roomType: RoomType, room: RoomToLeave, selected?: string[]) => ({
  type: ROOM.LEAVE,
  room,
  roomType,
  selected,
});

/** `selected` names the rooms of a team that are deleted with it. */
export const deleteRoom = (roomType: RoomType, room: RoomToLeave, selected?: string[]) => ({
  type: ROOM.DELETE,
  room,
  roomType,
  selected,
});

/** Ends a visitor's conversation. */
export const closeRoom = (rid: string, comment: string) => ({ type: ROOM.CLOSE, rid, comment });
/** Puts a visitor's conversation back into the queue. */
export const returnRoom = (rid: string) => ({ type: ROOM.RETURN, rid });
export const forwardRoom = (rid: string, transferData: TransferData) => ({
  type: ROOM.FORWARD,
  transferData,
  rid,
});
/** What was asked for has ended, one way or the other. */
export const removedRoom = (rid: string) => ({ type: ROOM.REMOVED, rid });
export const userTyping = (rid: string, status = true) => ({ type: ROOM.USER_TYPING, rid, status });
