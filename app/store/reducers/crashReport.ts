/*
 * Holds two switches for reporting, both off until an action turns them on.
 */
import type { AppAction } from '../actions';
import { TOGGLE_ANALYTICS_EVENTS, TOGGLE_CRASH_REPORT } from '../actionTypes';

const initialState = { allowCrashReport: false, allowAnalyticsEvents: false };

export default function crashReport(state = initialState, action: AppAction): typeof initialState {
  switch (action.type) {
    case TOGGLE_CRASH_REPORT:
      // Takes the payload as the new value instead of flipping the old one, so a repeated action
      // changes nothing.
      return { ...state, allowCrashReport: action.payload };
    case TOGGLE_ANALYTICS_EVENTS:
      return { ...state, allowAnalyticsEvents: action.payload };
    default:
      return state;
  }
}
