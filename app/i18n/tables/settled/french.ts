import { CONTACT_BELOW, type Settled } from './settled';

export const french: Settled = {
  lacks: [],
  breaks: {
    ...CONTACT_BELOW,
    E2E_encryption_change_password_description: '\n',
    E2E_encryption_reset_description: '\n\n',
    Move_Channel_Paragraph: '\n\n\n\n\n\n',
    Select_channels_to_delete: '\n\n',
    Select_Team_Channels_To_Delete: ' \n\n\n',
  },
  exact: {
    'error-user-registration-custom-field': 'error-user-registration-custom-field',
    Admin_Panel: "Panneau d'administration",
    Away: 'Absent',
    Busy: 'Occupé',
    Channels: 'Canaux',
    Invisible: 'Invisible',
    Leader: 'Leader',
    Offline: 'Hors ligne',
    Online: 'En ligne',
    Private_Channel: 'Canal privé',
    Public_Channel: 'Canal public',
    Read_Receipt: 'Accusé de réception',
    RESET: 'RÉINITIALISER',
    Show_more: 'Afficher plus..',
    Take_it: 'Prends-le !',
    UNARCHIVE: 'DÉSARCHIVER',
    What_are_you_doing_right_now: 'Que fais-tu en ce moment ?',
    You_colon: 'Vous: ',
  },
  placeholders: { 'error-duplicate-channel-name': ['room_name'] },
};
