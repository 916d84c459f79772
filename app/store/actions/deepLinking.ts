import { DEEP_LINKING } from '../actionTypes';
import type { LinkParams } from '../types';

/** `isNotification` stands beside the parameters, since whoever writes a link writes those. */
export const deepLinkingOpen = (params: LinkParams, isNotification = false) => ({
  type: DEEP_LINKING.OPEN,
  params,
  isNotification,
});
