import { DEEP_LINKING } from '../actionTypes';
import type { LinkParams } from '../types';

export const deepLinkingOpen = (params: LinkParams) => ({ type: DEEP_LINKING.OPEN, params });
