import type { AppAction } from '../actions';
import { SET_CUSTOM_EMOJIS } from '../actionTypes';
import type { CustomEmojis } from '../types';

const initialState: CustomEmojis = {};

/** The server's own emoji, by name and by each alias. */
export default function customEmojis(state = initialState, action: AppAction): CustomEmojis {
  switch (action.type) {
    case SET_CUSTOM_EMOJIS:
      return action.emojis;
    default:
      return state;
  }
}
