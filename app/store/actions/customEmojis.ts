/*
 * Builds the action that hands custom emojis to the store.
 */
import { SET_CUSTOM_EMOJIS } from '../actionTypes';
import type { CustomEmojis } from '../types';

export const setCustomEmojis = (emojis: CustomEmojis) => ({ type: SET_CUSTOM_EMOJIS, emojis });
