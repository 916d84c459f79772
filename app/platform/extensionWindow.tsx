import { type ReactNode, useLayoutEffect, useState } from 'react';
import { AppState, Dimensions } from 'react-native';
import { type Rect, useSafeAreaFrame } from 'react-native-safe-area-context';

/** Whether this is the share window on iOS. */
export const isExtension = AppState.currentState === 'extension';

/** The system's font size counts as nought there: all texts that follow it would be equally small. */
function keepTextSizes() {
  // Each makes its view known by name.
  require('react-native/Libraries/Text/TextNativeComponent');
  require('react-native/Libraries/Components/TextInput/RCTSingelineTextInputNativeComponent');
  require('react-native/Libraries/Components/TextInput/RCTMultilineTextInputNativeComponent');
  const views = require('react-native/Libraries/Renderer/shims/ReactNativeViewConfigRegistry');
  for (const name of ['RCTText', 'RCTSinglelineTextInputView', 'RCTMultilineTextInputView']) {
    views.get(name).validAttributes.allowFontScaling = { process: () => false };
  }
}

if (isExtension) keepTextSizes();

/** React Native finds no window there, and takes the screen's size for the one of its own. */
function fit({ width, height }: Rect) {
  const window = Dimensions.get('window');
  if (window.width === width && window.height === height) return;
  Dimensions.set({ window: { ...window, width, height }, screen: Dimensions.get('screen') });
}

/**
 * Around the share window, which is an extension of the app on iOS. On a tablet, what covers the window would otherwise lie
 * mostly beside it, the screen lock too.
 */
export function ExtensionWindow({ children }: { children: ReactNode }) {
  const frame = useSafeAreaFrame();
  // Ahead of the first screen, which asks for it.
  useState(() => isExtension && fit(frame));
  useLayoutEffect(() => {
    if (!isExtension) return undefined;
    fit(frame);
    // The system goes on telling the screen's size, as when the tablet is turned.
    const subscription = Dimensions.addEventListener('change', () => fit(frame));
    return () => subscription.remove();
  }, [frame]);
  return children;
}
