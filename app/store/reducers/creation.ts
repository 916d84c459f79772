import type { AppAction } from '../actions';
import type { CREATE_CHANNEL, CREATE_DISCUSSION } from '../actionTypes';
import type { CreatedRoom, NewChannel, NewDiscussion } from '../types';

type State = {
  isFetching: boolean;
  /** The latest; earlier ones, whose forms were left, go on unseen. */
  request?: NewChannel | NewDiscussion;
  failure: boolean;
  result: Partial<CreatedRoom>;
  error: unknown;
};

const initialState: State = { isFetching: false, failure: false, result: {}, error: {} };

/** Follows the making of a room. The last room made stays in `result` until the next is there. */
export const createCreationReducer =
  (types: typeof CREATE_CHANNEL | typeof CREATE_DISCUSSION) =>
  (state = initialState, action: AppAction): State => {
    switch (action.type) {
      case types.REQUEST:
        return { ...state, isFetching: true, request: action.data, failure: false, error: {} };
      case types.SUCCESS:
        return { ...state, isFetching: false, failure: false, result: action.data };
      case types.FAILURE:
        return { ...state, isFetching: false, failure: true, error: action.err };
      default:
        return state;
    }
  };
