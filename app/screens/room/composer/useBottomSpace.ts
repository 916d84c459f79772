import { useEffect, useRef, useState } from 'react';
import { Dimensions, Keyboard, type KeyboardEvent, type View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { device } from '@/platform/device';

/**
 * What a bar at the foot of a screen leaves free under its content: the room that the keyboard takes or, without one,
 * the window's own margin. Less where something stands below the bar, as the tabs do on a tablet.
 */
export function useBottomSpace() {
  const { bottom } = useSafeAreaInsets();
  const [keyboard, setKeyboard] = useState(0);
  const [below, setBelow] = useState(0);
  const bar = useRef<View>(null);

  useEffect(() => {
    const follow = (height: (event: KeyboardEvent) => number) => (event: KeyboardEvent) => {
      if (device.isIOS) Keyboard.scheduleLayoutAnimation(event);
      setKeyboard(height(event));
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
  const taken = keyboard && !device.isIOS ? keyboard + bottom : keyboard;
  return { bar, onLayout, space: Math.max(0, (taken || bottom) - below) };
}
