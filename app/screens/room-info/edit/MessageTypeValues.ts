import type { TextKey } from '@/i18n';

/** The kinds of system messages that a room can hide. */
export const MessageTypeValues: { value: string; text: TextKey }[] = [
  { value: 'uj', text: 'Message_HideType_uj' },
  { value: 'ul', text: 'Message_HideType_ul' },
  { value: 'ru', text: 'Message_HideType_ru' },
  { value: 'au', text: 'Message_HideType_au' },
  { value: 'mute_unmute', text: 'Message_HideType_mute_unmute' },
  { value: 'r', text: 'Message_HideType_r' },
  { value: 'ut', text: 'Message_HideType_ut' },
  { value: 'wm', text: 'Message_HideType_wm' },
  { value: 'rm', text: 'Message_HideType_rm' },
  { value: 'subscription-role-added', text: 'Message_HideType_subscription_role_added' },
  { value: 'subscription-role-removed', text: 'Message_HideType_subscription_role_removed' },
  { value: 'room_archived', text: 'Message_HideType_room_archived' },
  { value: 'room_unarchived', text: 'Message_HideType_room_unarchived' },
];
