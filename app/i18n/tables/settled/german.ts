import { CONTACT_BELOW, type Settled } from './settled';

export const german: Settled = {
  lacks: [],
  breaks: {
    ...CONTACT_BELOW,
    E2E_encryption_change_password_description: ' \n',
    E2E_encryption_reset_description: ' \n \n',
    Move_Channel_Paragraph: ' \n\n\n\n \n\n',
    Select_channels_to_delete: '\n\n',
    Select_Team_Channels_To_Delete: ' \n\n',
  },
  exact: {
    'error-user-registration-custom-field': 'error-user-registration-custom-field',
    N_users: '{{n}} Benutzer',
    Server_version: 'Server version: {{version}}',
    You_colon: 'Du: ',
  },
  placeholders: { 'error-duplicate-channel-name': ['room_name'] },
};
