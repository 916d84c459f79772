/*
 * Names the shared keys that the Arabic table may leave to the Chinese one, whole groups first and
 * then single keys. It gives no placeholders of its own, so the common names apply.
 */
import * as lacked from './lackedTogether';
import type { Settled } from './settled';

export const arabic: Settled = {
  lacks: [
    ...lacked.LOADING_MESSAGES,
    ...lacked.MANAGING_TEAMS,
    ...lacked.TEAM_ACCESS,
    ...lacked.ENCRYPTION_SWITCHED,
    ...lacked.TEAM_NOTICES,
    ...lacked.ENCRYPTION_PASSWORD,
    ...lacked.THREAD_FILTERS,
    ...lacked.ROOM_MEMBERS,
    ...lacked.WORKSPACE_ADDRESS,
    'error-status-not-allowed',
    'Desktop_Options',
    'Desktop_Notifications',
    'E2E_Encryption',
    'In_App_And_Desktop',
    'Join_Code',
    'Insert_Join_Code',
    'Push_Notifications',
    'Room_changed_avatar',
  ],
};
