/*
 * Slides a sheet up over the screen and keeps it drawn until it has slid out again.
 * `useChoiceSheet` holds the state (closed, open or closing), and its `sheet` is spread into
 * `ChoiceSheet`, which the owner draws while `isShown`. A press on the backdrop or the back action
 * calls `onClose`, which sets closing; the sheet then moves down and reports `onClosed`, which
 * lets the owner remove it.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import { Backdrop } from '../Backdrop';
import { FadeInView, Overlay } from '../overlay';

const HEIGHT = 300;
/**
 * Farther than the sheet's 300 points, with room for the bottom inset that is added to its height,
 * so nothing of it shows before it comes up.
 */
const HIDDEN = 600;
const SLIDE = { duration: 200, easing: Easing.inOut(Easing.quad) };

type Props = {
  /** Slides out, then reports `onClosed`. */
  isClosing: boolean;
  onClose: () => void;
  onClosed: () => void;
  children: ReactNode;
};

/** Comes up from below with something to choose. */
export function ChoiceSheet({ isClosing, onClose, onClosed, children }: Props) {
  const { backgroundColor, backdropColor, backdropOpacity, borderColor } = useColors();
  const { bottom } = useSafeAreaInsets();
  const label = i18n.t('Select_an_option');
  const position = useSharedValue(HIDDEN);
  const sliding = useAnimatedStyle(() => ({ transform: [{ translateY: position.get() }] }));

  useEffect(() => {
    position.set(withTiming(isClosing ? HIDDEN : 0, SLIDE));
    if (!isClosing) return;
    // The end is timed, not taken from the animation, and comes after the same 200 ms. If the
    // sheet is opened again before that, the cleanup drops the timer and the sheet slides back up.
    const timer = setTimeout(onClosed, SLIDE.duration);
    return () => clearTimeout(timer);
  }, [position, isClosing, onClosed]);

  return (
    <Overlay label={label} onBack={onClose}>
      <KeyboardAvoidingView behavior="padding" style={styles.layer}>
        <FadeInView
          opacity={isClosing ? 0 : backdropOpacity}
          style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor }]}
        />
        <Backdrop onPress={onClose} testID="multi-select-backdrop" />
        <Animated.View
          role="dialog"
          aria-label={label}
          style={[
            styles.sheet,
            { height: HEIGHT + bottom, paddingBottom: bottom, backgroundColor, borderColor },
            sliding,
          ]}
        >
          {children}
        </Animated.View>
      </KeyboardAvoidingView>
    </Overlay>
  );
}

/** Whether a sheet is drawn, and whether it is on its way out. */
export function useChoiceSheet(onClose?: () => void) {
  const [state, setState] = useState<'closed' | 'open' | 'closing'>('closed');
  // Kept in state to stay the same function between renders; a new one would start the timer of
  // the closing effect afresh.
  const [onClosed] = useState(() => () => setState('closed'));
  return {
    isShown: state !== 'closed',
    open: () => setState('open'),
    sheet: {
      isClosing: state === 'closing',
      onClosed,
      onClose() {
        // Once the state is closing, another press neither calls the owner's `onClose` again nor
        // restarts the way out.
        if (state !== 'open') return;
        onClose?.();
        setState('closing');
      },
    },
  };
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  sheet: {
    width: '100%',
    maxWidth: 640,
    alignSelf: 'center',
    paddingTop: 8,
    borderTopStartRadius: 16,
    borderTopEndRadius: 16,
    // Sets it off from a black screen.
    borderTopWidth: StyleSheet.hairlineWidth,
    overflow: 'hidden',
  },
});
