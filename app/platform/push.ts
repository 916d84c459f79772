import {
  addNotificationResponseReceivedListener,
  addPushTokenListener,
  AndroidImportance,
  clearLastNotificationResponse,
  dismissAllNotificationsAsync,
  getBadgeCountAsync,
  getDevicePushTokenAsync,
  getLastNotificationResponse,
  type NotificationResponse,
  requestPermissionsAsync,
  setBadgeCountAsync,
  setNotificationChannelAsync,
  unregisterForNotificationsAsync,
} from 'expo-notifications';
import { Platform } from 'react-native';

import type { Push, PushData } from './push.types';

/** The notifications plugin in app.json names it too. */
const CHANNEL = 'messages';

const LONGEST_REQUEST = 30_000;

/**
 * An iPhone never answers while Apple's service is out of reach, as behind a firewall: a logout would wait for it. What comes
 * after all is the answer to the next request.
 */
async function readToken(): Promise<string> {
  let timer: ReturnType<typeof setTimeout>;
  const isLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('No push token in time')), LONGEST_REQUEST);
  });
  const { data } = await Promise.race([getDevicePushTokenAsync(), isLate]).finally(() => clearTimeout(timer));
  return String(data);
}

/** Each system keeps what the server sent in a place of its own. */
function readData({ notification }: NotificationResponse): PushData {
  const { content, trigger } = notification.request;
  const sent = trigger as { payload?: PushData; remoteMessage?: { data?: PushData } } | null;
  return { ...sent?.remoteMessage?.data, ...sent?.payload, ...content.data };
}

/** A newer notification may take the place of an older one, and its identifier. */
const isSame = ({ notification: a }: NotificationResponse, { notification: b }: NotificationResponse) =>
  a.request.identifier === b.request.identifier && a.date === b.date;

/** The latest that a start of the screens was answered with. */
let launch: NotificationResponse | null = null;
let tell: ((data: PushData) => void) | undefined;

export const push: Push = {
  async start(onOpened) {
    const isFirst = !tell;
    tell = onOpened;
    const last = getLastNotificationResponse();
    // Else it would open its room again with the next start.
    clearLastNotificationResponse();
    if (last) launch = last;
    if (isFirst) {
      addNotificationResponseReceivedListener((response) => {
        clearLastNotificationResponse();
        // Some systems report the one that opened the app once more.
        if (!launch || !isSame(response, launch)) tell?.(readData(response));
      });
    }
    return last ? readData(last) : undefined;
  },

  async requestToken(name) {
    // Android asks the user only once there is something to ask about.
    await setNotificationChannelAsync(CHANNEL, { name, importance: AndroidImportance.HIGH });
    const token = await readToken();
    // Only now: where nothing can be pushed, there is nothing to ask.
    await requestPermissionsAsync();
    return token;
  },

  onToken(listener) {
    addPushTokenListener(({ data }) => listener(String(data)));
  },

  async stop() {
    try {
      await unregisterForNotificationsAsync();
    } finally {
      // Last, for what came meanwhile.
      await dismissAllNotificationsAsync();
    }
  },

  async resetBadge() {
    // Android counts what it shows by itself, and would take all of that away. iOS may do so too: only where it must be.
    if (Platform.OS !== 'ios') return;
    try {
      if (await getBadgeCountAsync()) await setBadgeCountAsync(0);
    } catch {
      // It is tried again when the user comes back.
    }
  },
};
