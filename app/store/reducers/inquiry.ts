/*
 * Keeps the queue of inquiries, whether it is enabled and why the last load failed. A load
 * replaces the queue whole; in between, single inquiries are added at the end, or updated and
 * removed by `_id`.
 */
import type { AppAction } from '../actions';
import { INQUIRY } from '../actionTypes';
import type { Inquiry } from '../types';

type State = {
  enabled: boolean;
  queued: Inquiry[];
  /** Why the last load failed; an empty record where it did not. */
  error: unknown;
};

const initialState: State = { enabled: false, queued: [], error: {} };

export default function inquiry(state = initialState, action: AppAction): State {
  switch (action.type) {
    case INQUIRY.SUCCESS:
      return { ...state, queued: action.inquiries, error: initialState.error };
    case INQUIRY.FAILURE:
      // The queue stays as it was, next to the error, until a load succeeds.
      return { ...state, error: action.error };
    case INQUIRY.SET_ENABLED:
      return { ...state, enabled: action.enabled };
    case INQUIRY.QUEUE_ADD:
      return { ...state, queued: [...state.queued, action.inquiry] };
    case INQUIRY.QUEUE_UPDATE:
      // Keeps the inquiry's place in the queue. One whose `_id` is not queued is not added.
      return {
        ...state,
        queued: state.queued.map((item) => (item._id === action.inquiry._id ? action.inquiry : item)),
      };
    case INQUIRY.QUEUE_REMOVE:
      return { ...state, queued: state.queued.filter((item) => item._id !== action.inquiryId) };
    case INQUIRY.RESET:
      return { ...initialState };
    default:
      return state;
  }
}
