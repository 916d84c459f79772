/*
 * Builds the actions that start, stop and describe encryption.
 */
import { ENCRYPTION } from '../actionTypes';
import type { EncryptionBanner } from '../types';

export const encryptionInit = () => ({ type: ENCRYPTION.INIT });
export const encryptionStop = () => ({ type: ENCRYPTION.STOP });
/**
 * Called with nothing, it switches encryption off and takes the banner away, whereas
 * `encryptionSetBanner()` carries undefined, not null.
 */
export const encryptionSet = (enabled = false, banner: EncryptionBanner = null) => ({
  type: ENCRYPTION.SET,
  enabled,
  banner,
});
export const encryptionSetBanner = (banner?: EncryptionBanner) => ({ type: ENCRYPTION.SET_BANNER, banner });
export const encryptionDecodeKey = (password: string) => ({ type: ENCRYPTION.DECODE_KEY, password });
