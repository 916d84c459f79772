/*
 * Keeps settings in a flat record by id: a batch is merged over what is there, an update sets one
 * entry, and a clear empties the record.
 */
import type { AppAction } from '../actions';
import { SETTINGS } from '../actionTypes';
import type { Settings } from '../types';

const initialState: Settings = {};

export default function settings(state = initialState, action: AppAction): Settings {
  switch (action.type) {
    case SETTINGS.ADD:
      return { ...state, ...action.payload };
    case SETTINGS.UPDATE:
      return { ...state, [action.payload.id]: action.payload.value };
    case SETTINGS.CLEAR:
      return {};
    default:
      return state;
  }
}
