/*
 * Listens for "Toast" events and shows the latest message in the middle of its layer for a second.
 * An event puts a new object into state; that change starts the timer that clears it, and on iOS
 * it also has the message announced. Another event within that second replaces the message and
 * starts the time anew.
 */
import { memo, use, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';

import { AppEventEmitter } from '@/lib/appEvents';
import { announce } from '@/platform/announce';
import { device } from '@/platform/device';
import { useColors } from '@/theme';

import { Concealment } from './overlay/concealment';
import { sharedStyles } from './sharedStyles';

/**
 * Milliseconds until the toast is taken out of state; the fade-out comes on top of it.
 */
const DURATION = 1000;
const FADE = 150;

/** Shows what comes as a "Toast" event, above all screens, and lets every touch through. */
export const Toast = memo(function Toast() {
  const colors = useColors();
  // An object and not the bare string, so that the same message sent twice is still a change: the
  // timer starts again and the message is announced again.
  const [toast, setToast] = useState<{ message: string }>();

  useEffect(() => {
    const show = ({ message }: { message: string }) => setToast({ message });
    AppEventEmitter.on('Toast', show);
    return () => AppEventEmitter.off('Toast', show);
  }, []);

  useEffect(() => {
    if (!toast) return;
    const timer = setTimeout(() => setToast(undefined), DURATION);
    // Without this, a toast that comes 800 ms after another would be cleared by the older timer
    // after only 200 ms.
    return () => clearTimeout(timer);
  }, [toast]);

  const isConcealed = use(Concealment);
  // Depends on isConcealed too, so a toast that is still up when the concealment ends is announced
  // then.
  useEffect(() => {
    // An iPhone's screen reader knows no live region.
    if (toast && device.isIOS && !isConcealed) announce(toast.message);
  }, [toast, isConcealed]);

  return (
    <View style={styles.layer} accessibilityLiveRegion="polite">
      {toast ? (
        <Animated.View entering={FadeIn.duration(FADE)} exiting={FadeOut.duration(FADE)}>
          <View
            style={[
              styles.box,
              { backgroundColor: colors.toastBackground, borderColor: colors.headerBorder },
            ]}
            testID="toast"
          >
            <Text
              style={[
                sharedStyles.textRegular,
                sharedStyles.textAlignCenter,
                styles.text,
                { color: colors.buttonText },
              ]}
            >
              {toast.message}
            </Text>
          </View>
        </Animated.View>
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
    padding: 24,
  },
  // The border sets the box off from the dark themes' backgrounds.
  box: { maxWidth: 300, padding: 10, borderRadius: 5, borderWidth: StyleSheet.hairlineWidth, opacity: 0.9 },
  text: { fontSize: 14, lineHeight: 20 },
});
