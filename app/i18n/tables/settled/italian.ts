/*
 * Names the shared keys that Italian may leave to the Chinese table: five whole groups and two
 * single keys.
 */
import * as lacked from './lackedTogether';
import type { Settled } from './settled';

export const italian: Settled = {
  lacks: [
    ...lacked.LOADING_MESSAGES,
    ...lacked.MANAGING_TEAMS,
    ...lacked.TEAM_ACCESS,
    ...lacked.ENCRYPTION_SWITCHED,
    ...lacked.TEAM_NOTICES,
    'error-status-not-allowed',
    'Livechat',
  ],
};
