import { japanese } from './japanese';
import * as lacked from './lackedTogether';
import type { Settled } from './settled';

export const spanish: Settled = {
  // Spanish lacks all that Japanese does. When Japanese gains one of them alone, it is named here.
  lacks: [
    ...japanese.lacks,
    ...lacked.RATING_THE_APP,
    ...lacked.SHARED_INVITE_LINK,
    ...lacked.CLEARING_DATA,
    ...lacked.SAVING_FILES,
    'error-save-image',
    'Add_users',
    'creating_invite',
    'Clear_cache',
    'Default_browser',
    'Edit_Invite',
    'Expiration_Days',
    'Generate_New_Link',
    'Invalid_or_expired_invite_token',
    'Invite_Link',
    'Invite_users',
    'Leave',
    'Max_number_of_uses',
    'Message',
    'Never',
    'No_limit',
    'Show_more',
    'User_Info',
    'Logged_out_by_server',
    'invalid-room',
  ],
  placeholders: { 'error-duplicate-channel-name': ['room_name'] },
};
