import type { AppAction } from '../actions';
import { ROOM } from '../actionTypes';

type State = {
  /** The room that the user last asked to leave, delete, close, forward or return. */
  rid: string | null;
  isDeleting: boolean;
  /** The rooms of a team that the user asked to leave or delete with it. */
  alongside: string[];
  /** The rooms with a live subscription, the most recently opened first. */
  rooms: string[];
};

const initialState: State = { rid: null, isDeleting: false, alongside: [], rooms: [] };

export default function room(state = initialState, action: AppAction): State {
  switch (action.type) {
    case ROOM.SUBSCRIBE:
      return { ...state, rooms: [action.rid, ...state.rooms] };
    case ROOM.UNSUBSCRIBE:
      return { ...state, rooms: state.rooms.filter((rid) => rid !== action.rid) };
    case ROOM.LEAVE:
    case ROOM.DELETE:
      return { ...state, rid: action.room.rid, isDeleting: true, alongside: action.selected ?? [] };
    case ROOM.CLOSE:
    case ROOM.FORWARD:
    case ROOM.RETURN:
      return { ...state, rid: action.rid, isDeleting: true, alongside: [] };
    case ROOM.REMOVED:
      return { ...state, isDeleting: false };
    default:
      return state;
  }
}
