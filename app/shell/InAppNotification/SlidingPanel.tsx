import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { QUICK_SLIDE_MS, SLIDE_MS } from './bannerQueue';

const SHOWN_MS = 3000;
/** A drag up that is longer closes the panel. */
const CLOSING_DRAG = 20;
/** A shorter one is a press. */
const DRAG_FROM = 5;

type Props = {
  /** Takes no press while a finger drags it. */
  children(isHeld: boolean): ReactNode;
  /** How far above its place it is out of sight. */
  distance: number;
  /** Set, it slides out within that time. */
  leavingMs?: number;
  /** It was up for long enough, or the user pushed it away. */
  onDismiss(inMs?: number): void;
  /** It has slid out. */
  onLeft(): void;
};

/** Slides in from the top of the window and, unless a finger holds it, out again after a while. */
export function SlidingPanel({ children, distance, leavingMs, onDismiss, onLeft }: Props) {
  const offset = useSharedValue(-distance);
  const [isHeld, setHeld] = useState(false);
  const sliding = useAnimatedStyle(() => ({ transform: [{ translateY: offset.get() }] }));
  const isLeaving = leavingMs !== undefined;

  useEffect(() => {
    const easing = Easing.inOut(Easing.quad);
    offset.set(withTiming(isLeaving ? -distance : 0, { duration: leavingMs ?? SLIDE_MS, easing }));
  }, [offset, distance, isLeaving, leavingMs]);

  useEffect(() => {
    if (isHeld && !isLeaving) return;
    const timer = setTimeout(isLeaving ? onLeft : onDismiss, leavingMs ?? SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isHeld, isLeaving, leavingMs, onDismiss, onLeft]);

  // Made once: a new gesture would end the drag under way.
  const drag = useMemo(() => {
    // The gesture's own count starts only where the drag was recognised.
    const start = { touched: 0 };
    const distanceTo = (absoluteY: number) => absoluteY - start.touched;
    return Gesture.Pan()
      .runOnJS(true)
      .minDistance(DRAG_FROM)
      .onBegin(({ absoluteY }) => {
        start.touched = absoluteY;
      })
      .onStart(() => setHeld(true))
      .onUpdate(({ absoluteY }) => offset.set(Math.min(distanceTo(absoluteY), 0)))
      .onEnd(({ absoluteY }) => {
        if (distanceTo(absoluteY) < -CLOSING_DRAG) onDismiss(QUICK_SLIDE_MS);
        else offset.set(withTiming(0, { duration: QUICK_SLIDE_MS }));
      })
      .onFinalize(() => {
        // A browser sends a click right after the drag: it must not press anything.
        setTimeout(() => setHeld(false));
      });
  }, [offset, onDismiss]);

  return (
    <GestureDetector gesture={drag}>
      <Animated.View style={[styles.panel, sliding]}>{children(isHeld)}</Animated.View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  panel: { position: 'absolute', top: 0, start: 0, end: 0, pointerEvents: 'box-none' },
});
