/*
 * Renders the hook in a window 800 high with a bottom margin of 20 and plays the platform's
 * keyboard events to it, checking the space while the keyboard is up and after it has gone.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { DeviceEventEmitter, Dimensions } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { device } from '@/platform/device';

import { useBottomSpace } from './useBottomSpace';

const MARGIN = 20;
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 800 },
  insets: { top: 0, left: 0, right: 0, bottom: MARGIN },
};
const wrapper = ({ children }: { children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={metrics}>{children}</SafeAreaProvider>
);

// On iOS the lower of the keyboard's height and 800 - screenY counts: 150 in the second row, and
// -100 in the third, which leaves just the margin.
it.each([
  ['an iPhone', true, { height: 336, screenY: 464 }, 336],
  ['an iPad, in a window that ends amid the keyboard', true, { height: 400, screenY: 650 }, 150],
  ['an iPad, in a window that ends above the keyboard', true, { height: 400, screenY: 900 }, MARGIN],
  // It counts from the system's own bar upwards.
  ['Android', false, { height: 300, screenY: 480 }, 300 + MARGIN],
  ['Android, whose keyboard floats', false, { height: -MARGIN, screenY: 800 }, MARGIN],
])('on %s the bar rises by what the keyboard covers of the window', (_, isIOS, endCoordinates, space) => {
  // Comes before the hook is rendered, as its effect picks the event names by platform once, on
  // mounting.
  jest.replaceProperty(device, 'isIOS', isIOS);
  const window = { ...Dimensions.get('window'), width: 390, height: 800 };
  Dimensions.set({ window, screen: { ...window, height: 1100 } });
  const { result } = renderHook(useBottomSpace, { wrapper });
  const tell = (event: string) => act(() => void DeviceEventEmitter.emit(event, { endCoordinates }));

  tell(isIOS ? 'keyboardWillShow' : 'keyboardDidShow');
  expect(result.current.space).toBe(space);
  tell(isIOS ? 'keyboardWillHide' : 'keyboardDidHide');
  expect(result.current.space).toBe(MARGIN);
});
