import { useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, type KeyboardEvent, type KeyboardMetrics, type View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { device } from '@/platform/device';
import { useDimensions } from '@/theme/dimensions';

/** What a hardware keyboard leaves on the screen is lower than this. */
const LOWEST_KEYBOARD = 200;
/** Until a keyboard has been seen; no more than half the window. */
const TYPICAL_KEYBOARD = 300;
/** Within this time it comes, if it does. */
const KEYBOARD_DELAY = 500;

let lastKeyboard = 0;

/**
 * How much of the window the keyboard covers. On an iPad the window may end above the screen's foot; on Android a keyboard
 * that floats has a height below nought.
 */
function measureCovered({ height, screenY }: KeyboardMetrics): number {
  const covered = device.isIOS ? Math.min(height, Dimensions.get('window').height - screenY) : height;
  return Math.max(0, covered);
}

/**
 * What a bar at the foot of a screen leaves free under its content: the room that the keyboard takes or, without one,
 * the window's own margin. Less where something stands below the bar, as the tabs do on a tablet.
 */
export function useBottomSpace() {
  const { bottom } = useSafeAreaInsets();
  const window = useDimensions();
  // Kept whole: as an iPad is turned, it may come before the window's new size.
  const [keyboard, setKeyboard] = useState<KeyboardMetrics>();
  const [isAwaited, setAwaited] = useState(false);
  const [below, setBelow] = useState(0);
  const bar = useRef<View>(null);

  useEffect(() => {
    const follow = (event: KeyboardEvent, next?: KeyboardMetrics) => {
      if (device.isIOS) Keyboard.scheduleLayoutAnimation(event);
      const covered = next ? measureCovered(next) : 0;
      if (covered > LOWEST_KEYBOARD) lastKeyboard = covered;
      setKeyboard(next);
    };
    const onShow = (event: KeyboardEvent) => follow(event, event.endCoordinates);
    const onHide = (event: KeyboardEvent) => follow(event);
    const listeners = [
      // Only iOS tells of the keyboard before it moves.
      Keyboard.addListener(device.isIOS ? 'keyboardWillShow' : 'keyboardDidShow', onShow),
      Keyboard.addListener(device.isIOS ? 'keyboardWillHide' : 'keyboardDidHide', onHide),
    ];
    return () => listeners.forEach((listener) => listener.remove());
  }, []);

  const onLayout = () =>
    bar.current?.measureInWindow((_x, y, _width, height) =>
      setBelow(Math.max(0, Math.round(Dimensions.get('window').height - y - height))),
    );

  // Android counts the keyboard from the system's own bar upwards.
  const toSpace = (height: number) =>
    Math.max(0, (device.isIOS ? Math.max(height, bottom) : height + bottom) - below);

  const awaited = isAwaited ? lastKeyboard : 0;

  return {
    bar,
    onLayout,
    space: toSpace(keyboard ? measureCovered(keyboard) : awaited),
    /** What the keyboard takes when it is up, for what stands in its place. */
    keyboardSpace: toSpace(lastKeyboard || Math.min(TYPICAL_KEYBOARD, window.height / 2)),
    /** Leaves its room free while the keyboard comes, so that nothing falls and rises again. */
    awaitKeyboard() {
      if (!lastKeyboard) return;
      setAwaited(true);
      setTimeout(() => setAwaited(false), KEYBOARD_DELAY);
    },
  };
}
