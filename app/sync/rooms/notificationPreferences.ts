import type { SubscriptionRecord } from '@/database';

import type { ServerContext } from '../context';
import { changeAtOnce } from './changeField';

/** How a room notifies the user, by the fields of its record. */
export type NotificationField =
  | 'disableNotifications'
  | 'muteGroupMentions'
  | 'hideUnreadStatus'
  | 'desktopNotifications'
  | 'mobilePushNotifications'
  | 'audioNotifications'
  | 'audioNotificationValue'
  | 'desktopNotificationDuration'
  | 'emailNotifications';
type Value = string | number | boolean | null;

const toRequest = (value: Value) => (typeof value === 'boolean' ? String(Number(value)) : String(value));

/** Changes how a room notifies the user. Answers whether the server agreed. */
export const saveNotificationPreference = (
  context: ServerContext,
  room: SubscriptionRecord,
  field: NotificationField,
  value: Value,
): Promise<boolean> =>
  changeAtOnce(context, room, {
    field,
    value,
    event: `NP_${field.toUpperCase()}`,
    ask: () =>
      context.client.saveNotificationSettings(room.id, { [field]: toRequest(value) }).then(() => true),
  });
