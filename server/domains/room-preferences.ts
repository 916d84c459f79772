/*
 * Saves a member's notification preferences for one room on their subscription. Each field is
 * matched with its entry in `readers`, which turns the text into a value or gives undefined to
 * refuse it. All fields are read before the subscription is touched, so a single invalid one
 * leaves it unchanged.
 */
import { joinedRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import type { NotificationPreferences } from '../workspace/types';
import type { Services } from './services';

/**
 * "0" gives false, which is a valid value; only undefined stands for a refusal.
 */
const flag = (text: string) => (text === '1' || text === '0' ? text === '1' : undefined);
const level = (text: string) => (['default', 'all', 'mentions', 'nothing'].includes(text) ? text : undefined);

/** Preferences come as texts; nothing is made of those that make no sense. */
const readers: Record<keyof NotificationPreferences, (text: string) => unknown> = {
  disableNotifications: flag,
  muteGroupMentions: flag,
  hideUnreadStatus: flag,
  desktopNotifications: level,
  mobilePushNotifications: level,
  emailNotifications: level,
  audioNotifications: level,
  audioNotificationValue: (text) => text || undefined,
  // "5" gives 5, while "-1", "1.5" and an empty text are refused.
  desktopNotificationDuration: (text) => (/^\d+$/.test(text) ? Number(text) : undefined),
};

export function addRoomPreferences({ calls, news }: Services) {
  calls.rest('POST rooms.saveNotification', ({ workspace, user, body }) => {
    const { subscription } = joinedRoom(workspace, user, body.roomId);
    const changes = Object.entries(asRecord(body.notifications)).map(([field, text]) => {
      // Searching the table's own entries keeps inherited names such as `constructor` from passing
      // as fields, which plain indexing would let through.
      const read = Object.entries(readers).find(([name]) => name === field)?.[1];
      const value = read?.(String(text));
      if (value === undefined)
        throw new CallError('error-invalid-settings', `Invalid settings field "${field}"`);
      return [field, value];
    });
    Object.assign(subscription, Object.fromEntries(changes));
    news.subscription(subscription);
  });
}
