/*
 * Builds the plain actions that the inquiry reducer turns into its queue, its enabled flag and its
 * last error. A success replaces the queue whole; add, update and remove change it one inquiry at
 * a time.
 */
import { INQUIRY } from '../actionTypes';
import type { Inquiry } from '../types';

export const inquirySetEnabled = (enabled: boolean) => ({ type: INQUIRY.SET_ENABLED, enabled });
export const inquiryReset = () => ({ type: INQUIRY.RESET });
export const inquiryQueueAdd = (inquiry: Inquiry) => ({ type: INQUIRY.QUEUE_ADD, inquiry });
export const inquiryQueueUpdate = (inquiry: Inquiry) => ({ type: INQUIRY.QUEUE_UPDATE, inquiry });
export const inquiryQueueRemove = (inquiryId: string) => ({ type: INQUIRY.QUEUE_REMOVE, inquiryId });
export const inquiryRequest = () => ({ type: INQUIRY.REQUEST });
export const inquirySuccess = (inquiries: Inquiry[]) => ({ type: INQUIRY.SUCCESS, inquiries });
export const inquiryFailure = (error: unknown) => ({ type: INQUIRY.FAILURE, error });
