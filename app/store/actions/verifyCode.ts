/*
 * Builds the actions for requesting a code by mobile number; success and failure both carry a
 * result of the same type.
 */
import { VERIFYCODE } from '../actionTypes';
import type { SendCodeResult } from '../types';

export const requestCode = (mobile: string) => ({ type: VERIFYCODE.REQUEST_CODE, mobile });
export const requestCodeSuccess = (result: SendCodeResult) => ({
  type: VERIFYCODE.REQUEST_CODE_SUCCESS,
  result,
});
export const requestCodeFailure = (result: SendCodeResult) => ({
  type: VERIFYCODE.REQUEST_CODE_FAILURE,
  result,
});
