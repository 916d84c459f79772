import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';

import type { RefreshControlType } from './RefreshControl.types';

const DISC = 40;
/** The disc follows the finger at half its speed. */
const SPEED = 0.5;
const FARTHEST = 90;
const RELEASE_AT = 60;
/** A notch of a wheel is longer than a finger's move: the first one shows the disc, the second pulls it far enough. */
const WHEEL_SPEED = 0.35;
/** A wheel that stands still for so long, in milliseconds, is let go. */
const WHEEL_PAUSE = 200;

/**
 * Follows a finger that pulls the list down at its top, as phones do by themselves, and a wheel that is turned on there.
 * Stands within the scrolling element.
 */
export const RefreshControl: RefreshControlType = ({ refreshing, onRefresh }) => {
  const { auxiliaryText, focusedBackground } = useColors();
  const place = useRef<View>(null);
  const [pulled, setPulled] = useState(0);
  const refresh = useEffectEvent(onRefresh);

  useEffect(() => {
    const scroller = (place.current as unknown as HTMLElement).parentElement!;
    let start: number | undefined;
    let distance = 0;
    const pull = (to: number) => {
      distance = to;
      setPulled(to);
    };
    const onStart = ({ touches }: TouchEvent) => {
      start = touches.length === 1 && scroller.scrollTop <= 0 ? touches[0]!.clientY : undefined;
    };
    const onMove = ({ touches }: TouchEvent) => {
      if (start === undefined) return;
      const moved = (touches[0]!.clientY - start) * SPEED;
      pull(scroller.scrollTop > 0 ? 0 : Math.min(Math.max(moved, 0), FARTHEST));
    };
    const onEnd = ({ type }: TouchEvent) => {
      if (type === 'touchend' && distance >= RELEASE_AT) refresh();
      start = undefined;
      pull(0);
    };
    let pause: ReturnType<typeof setTimeout> | undefined;
    let isWheelPulling = false;
    const onWheel = ({ deltaY, ctrlKey }: WheelEvent) => {
      if (ctrlKey) return;
      // What began further down only scrolls, also once it arrives at the top.
      if (!pause) isWheelPulling = scroller.scrollTop <= 0;
      clearTimeout(pause);
      pause = setTimeout(() => {
        pause = undefined;
        if (distance >= RELEASE_AT) refresh();
        pull(0);
      }, WHEEL_PAUSE);
      if (isWheelPulling) pull(Math.min(Math.max(distance - deltaY * WHEEL_SPEED, 0), FARTHEST));
    };
    // The browser's own answer to this gesture would load the whole app anew.
    scroller.style.overscrollBehaviorY = 'contain';
    const options = { passive: true };
    scroller.addEventListener('touchstart', onStart, options);
    scroller.addEventListener('touchmove', onMove, options);
    scroller.addEventListener('touchend', onEnd, options);
    scroller.addEventListener('touchcancel', onEnd, options);
    scroller.addEventListener('wheel', onWheel, options);
    return () => {
      scroller.removeEventListener('touchstart', onStart);
      scroller.removeEventListener('touchmove', onMove);
      scroller.removeEventListener('touchend', onEnd);
      scroller.removeEventListener('touchcancel', onEnd);
      scroller.removeEventListener('wheel', onWheel);
      clearTimeout(pause);
    };
  }, []);

  const offset = Math.max(pulled, refreshing ? RELEASE_AT : 0);
  return (
    <View ref={place} style={styles.place}>
      {offset ? (
        <View
          testID="refresh-control"
          style={[
            styles.disc,
            { backgroundColor: focusedBackground, transform: [{ translateY: offset - DISC }] },
          ]}
        >
          <ActivityIndicator
            color={auxiliaryText}
            animating={refreshing}
            hidesWhenStopped={false}
            style={{ opacity: Math.min(offset / RELEASE_AT, 1) }}
          />
        </View>
      ) : null}
    </View>
  );
};

const styles = StyleSheet.create({
  // Stays at the top while the list scrolls below, and takes no room.
  place: { position: 'sticky', top: 0, height: 0, zIndex: 1, alignItems: 'center' } as unknown as ViewStyle,
  disc: {
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 1px 6px rgba(0, 0, 0, 0.25)',
  },
});
