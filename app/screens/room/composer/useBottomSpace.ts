import { useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, type KeyboardEvent, type View } from 'react-native';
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
 * What a bar at the foot of a screen leaves free under its content: the room that the keyboard takes or, without one,
 * the window's own margin. Less where something stands below the bar, as the tabs do on a tablet.
 */
export function useBottomSpace() {
  const { bottom } = useSafeAreaInsets();
  const window = useDimensions();
  const [keyboard, setKeyboard] = useState(0);
  const [isAwaited, setAwaited] = useState(false);
  const [below, setBelow] = useState(0);
  const bar = useRef<View>(null);

  useEffect(() => {
    const follow = (height: (event: KeyboardEvent) => number) => (event: KeyboardEvent) => {
      if (device.isIOS) Keyboard.scheduleLayoutAnimation(event);
      const next = height(event);
      if (next > LOWEST_KEYBOARD) lastKeyboard = next;
      setKeyboard(next);
    };
    const onShow = follow((event) => event.endCoordinates.height);
    const onHide = follow(() => 0);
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
    Math.max(0, (height && device.isIOS ? height : height + bottom) - below);

  return {
    bar,
    onLayout,
    space: toSpace(keyboard || (isAwaited ? lastKeyboard : 0)),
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
