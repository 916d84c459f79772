/*
 * Holds whether encryption is enabled and which banner goes with it; the banner can also change
 * alone.
 */
import type { AppAction } from '../actions';
import { ENCRYPTION } from '../actionTypes';
import type { EncryptionBanner } from '../types';

type State = { enabled: boolean; banner?: EncryptionBanner };

const initialState: State = { enabled: false, banner: null };

export default function encryption(state = initialState, action: AppAction): State {
  switch (action.type) {
    case ENCRYPTION.SET:
      // Writes both at once, so a banner from the state before cannot outlive the change.
      return { ...state, enabled: action.enabled, banner: action.banner };
    case ENCRYPTION.SET_BANNER:
      return { ...state, banner: action.banner };
    case ENCRYPTION.INIT:
      // What the user was told to do stands until the outcome.
      return { ...state, enabled: false };
    default:
      return state;
  }
}
