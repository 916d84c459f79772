/*
 * Lists the choices for each notification setting as picker options, with one set of levels shared
 * by four of the fields.
 */
import type { PickerOption } from '@/ui/PickerView';

/**
 * The same array serves several fields, so a change here reaches them all.
 */
export const LEVELS: PickerOption[] = [
  { label: 'Default', value: 'default' },
  { label: 'All_Messages', value: 'all' },
  { label: 'Mentions', value: 'mentions' },
  { label: 'Nothing', value: 'nothing' },
];

/** What can be chosen, by the field that keeps the choice. Nothing chosen yet means the first. */
export const OPTIONS = {
  desktopNotifications: LEVELS,
  mobilePushNotifications: LEVELS,
  audioNotifications: LEVELS,
  audioNotificationValue: [
    { label: 'None', value: 'none None' },
    { label: 'Default', value: '0 Default' },
    ...['Beep', 'Ding', 'Chelle', 'Droplet', 'Highbell', 'Seasons'].map((label) => ({
      label,
      value: `${label.toLowerCase()} ${label}`,
    })),
  ],
  desktopNotificationDuration: [
    { label: 'Default', value: 0 },
    ...[1, 2, 3, 4, 5].map((second) => ({ label: 'Seconds', second, value: second })),
  ],
  emailNotifications: LEVELS,
} satisfies Record<string, PickerOption[]>;

/**
 * Follows the keys of `OPTIONS`, so a field added there is accepted here too.
 */
export type ChoiceField = keyof typeof OPTIONS;
