import { useRef, useState } from 'react';
import { type ImageStyle, PixelRatio, Platform, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { isExtension } from '@/platform/extensionWindow';

import { Picture } from '../Picture';
import type { PictureSource } from '../Picture.types';
import { useOwnMovements } from '../useOwnMovements';
import { useWheel } from './useWheel';
import {
  findDetail,
  fitInto,
  FITTING,
  keepInside,
  largestScale,
  openAt,
  type Size,
  type View as Place,
  zoomAt,
} from './zoom';

const TAPPED_SCALE = 2.5;
const DURATION = 200;
const UNKNOWN: Size = { width: 1, height: 1 };

type Props = {
  source: PictureSource;
  accessibilityLabel?: string;
  onLoad?: () => void;
  onError?: () => void;
};

/** A picture that fills its parent as far as it fits; fingers, a wheel and a double tap bring it closer. */
export function ImageViewer({ source, accessibilityLabel, onLoad, onError }: Props) {
  const frame = useRef<View>(null);
  const sizes = useRef({ box: UNKNOWN, picture: UNKNOWN });
  const box = useSharedValue(UNKNOWN);
  const picture = useSharedValue(UNKNOWN);
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const start = useSharedValue(FITTING);
  const isMoved = useSharedValue(false);
  // A phone reads a picture only as finely as it is laid out: what is shown closer is laid out larger, and drawn smaller.
  const [detail, setDetail] = useState(1);
  const sharpen = (to: number, fitted: Size) =>
    setDetail((current) => Math.max(current, findDetail(to, fitted, PixelRatio.get())));

  const place = (next: Place, duration = 0) => {
    'worklet';
    scale.set(duration ? withTiming(next.scale, { duration }) : next.scale);
    x.set(duration ? withTiming(next.x, { duration }) : next.x);
    y.set(duration ? withTiming(next.y, { duration }) : next.y);
  };
  const move = (to: Place, duration = 0) => {
    'worklet';
    const next = keepInside(to, box.get(), fitInto(box.get(), picture.get()));
    if (next.scale !== scale.get() || next.x !== x.get() || next.y !== y.get()) isMoved.set(true);
    place(next, duration);
  };
  const current = (): Place => {
    'worklet';
    return { scale: scale.get(), x: x.get(), y: y.get() };
  };
  const zoom = (from: Place, to: number, point: { x: number; y: number }) => {
    'worklet';
    return zoomAt(from, to, point, largestScale(box.get(), fitInto(box.get(), picture.get())));
  };
  /** Shows it as it opens, unless the user has moved it already. */
  const change = (known: Partial<typeof sizes.current>) => {
    // A phone sets shared values in its other thread: read here, they would still be the old ones.
    const next = { ...sizes.current, ...known };
    sizes.current = next;
    box.set(next.box);
    picture.set(next.picture);
    const fitted = fitInto(next.box, next.picture);
    const opened = openAt(next.box, next.picture);
    place(isMoved.get() ? keepInside(current(), next.box, fitted) : opened);
    sharpen(opened.scale, fitted);
  };
  /** From a point counted from the corner to one counted from the middle. */
  const centre = (point: { x: number; y: number }) => {
    'worklet';
    const { width, height } = box.get();
    return { x: point.x - width / 2, y: point.y - height / 2 };
  };

  const remember = () => {
    'worklet';
    start.set(current());
  };
  const pinch = Gesture.Pinch()
    .onStart(remember)
    .onUpdate((event) => {
      const focus = centre({ x: event.focalX, y: event.focalY });
      move(zoom(start.get(), start.get().scale * event.scale, focus));
    })
    .onEnd(() => {
      // Fingers that stay go on moving the picture from where it is now.
      remember();
      scheduleOnRN(sharpen, scale.get(), fitInto(box.get(), picture.get()));
    });
  const pan = Gesture.Pan()
    .maxPointers(1)
    .onStart(remember)
    .onUpdate(({ translationX, translationY }) => {
      const { scale, x, y } = start.get();
      move({ scale, x: x + translationX, y: y + translationY });
    });
  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .onEnd((event) => {
      const isClose = scale.get() > 1.01;
      const closer = Math.max(TAPPED_SCALE, openAt(box.get(), picture.get()).scale);
      move(isClose ? FITTING : zoom(current(), closer, centre(event)), DURATION);
      if (!isClose) scheduleOnRN(sharpen, closer, fitInto(box.get(), picture.get()));
    });

  useOwnMovements(frame, 'all');
  useWheel(frame, ({ factor, ...point }) => move(zoom(current(), scale.get() * factor, centre(point))));

  const placed = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
  }));

  return (
    <GestureDetector gesture={Gesture.Race(doubleTap, pinch, pan)}>
      <View
        ref={frame}
        onLayout={({ nativeEvent: { layout } }) => {
          change({ box: { width: layout.width, height: layout.height } });
        }}
        style={styles.frame}
        testID="image-viewer"
      >
        <Animated.View style={[styles.picture, placed]} testID="image-viewer-picture">
          <Picture
            source={source}
            contentFit="contain"
            enforceEarlyResizing={isExtension}
            draggable={false}
            accessibilityLabel={accessibilityLabel}
            onLoad={({ source: { width, height } }) => {
              change({ picture: { width: width || 1, height: height || 1 } });
              onLoad?.();
            }}
            // A phone reads it anew for each size. Where a finer one fails to come, the first one stays.
            onError={detail > 1 && Platform.OS !== 'web' ? undefined : onError}
            style={[styles.picture, detail > 1 && enlarge(detail)]}
          />
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const enlarge = (detail: number): ImageStyle => ({
  position: 'absolute',
  width: `${100 * detail}%`,
  height: `${100 * detail}%`,
  left: `${50 * (1 - detail)}%`,
  top: `${50 * (1 - detail)}%`,
  transform: [{ scale: 1 / detail }],
});

const styles = StyleSheet.create({
  frame: { flex: 1, alignSelf: 'stretch', overflow: 'hidden' },
  picture: { width: '100%', height: '100%' },
});
