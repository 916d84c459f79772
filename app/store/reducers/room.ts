import type { AppAction } from '../actions';
import { ROOM } from '../actionTypes';
import type { RoomInFront } from '../types';

type State = {
  /** The room that the user last asked to leave, delete, close, forward or return. */
  rid: string | null;
  isDeleting: boolean;
  /** All that are being given up, that one and earlier ones, each with the rooms of its team that go along. */
  ending: Record<string, string[]>;
  /** The rooms with a live subscription, whether seen or not, the most recently opened first. */
  rooms: string[];
  /** By the screens alone: ask `getRoomInFront`, which also knows what else hides them. */
  inFront: RoomInFront | null;
};

const initialState: State = { rid: null, isDeleting: false, ending: {}, rooms: [], inFront: null };

const begin = (state: State, rid: string, alongside: string[] = []): State => ({
  ...state,
  rid,
  isDeleting: true,
  ending: { ...state.ending, [rid]: alongside },
});

export default function room(state = initialState, action: AppAction): State {
  switch (action.type) {
    case ROOM.SUBSCRIBE:
      return { ...state, rooms: [action.rid, ...state.rooms] };
    case ROOM.UNSUBSCRIBE: {
      // Another screen of the room may still follow it.
      const index = state.rooms.indexOf(action.rid);
      return { ...state, rooms: state.rooms.filter((_, place) => place !== index) };
    }
    case ROOM.IN_FRONT: {
      const { inFront } = action;
      const isSame = state.inFront?.rid === inFront?.rid && state.inFront?.tmid === inFront?.tmid;
      return isSame ? state : { ...state, inFront };
    }
    case ROOM.LEAVE:
    case ROOM.DELETE:
      return begin(state, action.room.rid, action.selected);
    case ROOM.CLOSE:
    case ROOM.FORWARD:
    case ROOM.RETURN:
      return begin(state, action.rid);
    case ROOM.REMOVED: {
      const { [action.rid]: _, ...ending } = state.ending;
      return { ...state, isDeleting: state.isDeleting && state.rid !== action.rid, ending };
    }
    default:
      return state;
  }
}
