/*
 * Listens for notifications while mounted and shows one at a time as a banner over the screens. An
 * event first has to pass `isWanted`; the reducer then decides what is shown and what waits. A
 * banner goes in two steps: `dismiss` starts its leaving, and `leave` tells the reducer once the
 * panel is out of sight.
 */
import { useCallback, useEffect, useReducer } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'react-redux';

import { AppEventEmitter, type InAppNotification as Notification } from '@/lib/appEvents';
import { NavigationService } from '@/navigation/NavigationService';
import { ROW_HEIGHT } from '@/screens/rooms-list/RoomsListItem';
import { getActiveRouteName } from '@/shell/navigation/activeRoute';
import { type RootState, useAppSelector } from '@/store';
import { isLocked, isPlaceInFront } from '@/store/selectors';

import { bannerQueue } from './bannerQueue';
import { InAppNotificationBanner } from './InAppNotificationBanner';
import { SlidingPanel } from './SlidingPanel';

const CALL_SCREEN = 'JitsiMeetView';

/**
 * Turned down are notifications without a room, those that come while the app is not ready, not in
 * front or locked, and those for the place the user is looking at. During a call nothing is shown
 * either.
 */
function isWanted({ payload }: Notification, state: RootState): boolean {
  if (!state.app.ready || !state.app.foreground || isLocked(state) || !payload.rid) return false;
  if (isPlaceInFront(state, payload)) return false;
  const { navigationRef } = NavigationService;
  // Without a ready navigator there is no route to ask for, and the notification counts as wanted.
  return !navigationRef.isReady() || getActiveRouteName(navigationRef.getRootState()) !== CALL_SCREEN;
}

/** Shows in passing, over all screens, what is written where the user doesn't look. */
export function InAppNotification() {
  // The store itself, not a selector: `show` reads the state as it is when the event arrives, and
  // the listeners needn't be registered again with each change.
  const store = useStore<RootState>();
  const { top } = useSafeAreaInsets();
  const [{ shown, leavingMs }, dispatch] = useReducer(bannerQueue, {});
  // Kept stable because the effect below depends on it.
  const dismiss = useCallback((inMs?: number) => dispatch({ type: 'dismissed', inMs }), []);
  const leave = useCallback(() => dispatch({ type: 'left' }), []);

  useEffect(() => {
    const show = (notification: Notification) => {
      if (isWanted(notification, store.getState())) dispatch({ type: 'arrived', notification });
    };
    // Banners of a server that was left would lead to rooms that are no longer at hand.
    const end = () => dispatch({ type: 'ended' });
    AppEventEmitter.on('NotificationInApp', show);
    AppEventEmitter.on('SERVER_LEFT', end);
    return () => {
      AppEventEmitter.off('NotificationInApp', show);
      AppEventEmitter.off('SERVER_LEFT', end);
    };
  }, [store]);

  // The user has found the way to that room without the banner, which would now cover its header.
  const isOpened = useAppSelector((state) => !!shown && isPlaceInFront(state, shown.payload));
  useEffect(() => {
    if (isOpened) dismiss();
  }, [isOpened, dismiss]);

  // Only after all hooks, whose number must be the same in each render.
  if (!shown) return null;
  return (
    <SlidingPanel
      // Each banner slides in on its own.
      key={shown.payload._id}
      distance={top + ROW_HEIGHT + 20}
      leavingMs={leavingMs}
      onDismiss={dismiss}
      onLeft={leave}
    >
      {(isHeld) => (
        <InAppNotificationBanner notification={shown} onClose={() => dismiss()} disabled={isHeld} />
      )}
    </SlidingPanel>
  );
}
