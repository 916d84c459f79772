/*
 * Drives the phone's push code against a mocked notifications library. The module keeps its
 * listener and launch notification between tests.
 */
import * as notifications from 'expo-notifications';

import { push } from './push';

jest.mock('expo-notifications', () => ({
  AndroidImportance: {},
  addNotificationResponseReceivedListener: jest.fn(),
  clearLastNotificationResponse: jest.fn(),
  getDevicePushTokenAsync: jest.fn(),
  getLastNotificationResponse: jest.fn(),
  requestPermissionsAsync: jest.fn(),
  setNotificationChannelAsync: jest.fn(),
}));

/**
 * The outer date tells two notifications apart, the inner one is the data that listeners receive.
 */
const press = (identifier: string, date: number) =>
  ({ notification: { date, request: { identifier, content: { data: { date } } } } }) as never;

it('hears of a later notification in the place of the one that opened the app, and not of that again', async () => {
  jest.mocked(notifications.getLastNotificationResponse).mockReturnValue(press('room', 1));
  const onOpened = jest.fn();
  expect(await push.start(onOpened)).toEqual({ date: 1 });
  const [listener] = jest.mocked(notifications.addNotificationResponseReceivedListener).mock.lastCall!;
  // Same identifier and date as the launch notification, so it is dropped; the next differs by its
  // date alone and gets through.
  listener(press('room', 1));
  listener(press('room', 2));
  expect(onOpened.mock.calls).toEqual([[{ date: 2 }]]);
});

it('waits no longer than it may for a token that never comes, and asks the user nothing then', async () => {
  jest.useFakeTimers();
  jest.mocked(notifications.getDevicePushTokenAsync).mockReturnValue(new Promise(() => {}));
  // Attached before the clock moves, so that the rejection finds a handler.
  const isRefused = expect(push.requestToken('Messages')).rejects.toThrow('in time');
  // Well past the limit of 30 seconds. The async variant also lets promises settle, without which
  // the timer wouldn't be set yet.
  await jest.advanceTimersByTimeAsync(60_000);
  await isRefused;
  expect(notifications.requestPermissionsAsync).not.toHaveBeenCalled();
});
