import { Image, type ImageSource } from 'expo-image';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { useWheel } from './useWheel';
import { fitInto, FITTING, keepInside, type View as Place, zoomAt } from './zoom';

const TAPPED_SCALE = 2.5;
const DURATION = 200;

type Props = {
  source: ImageSource | string;
  accessibilityLabel?: string;
  onLoad?: () => void;
  onError?: () => void;
};

/** A picture that fills its parent as far as it fits; fingers, a wheel and a double tap bring it closer. */
export function ImageViewer({ source, accessibilityLabel, onLoad, onError }: Props) {
  const frame = useRef<View>(null);
  const box = useSharedValue({ width: 1, height: 1 });
  const picture = useSharedValue({ width: 1, height: 1 });
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const start = useSharedValue(FITTING);

  const fit = (place: Place) => {
    'worklet';
    return keepInside(place, box.get(), fitInto(box.get(), picture.get()));
  };
  const move = (place: Place, duration = 0) => {
    'worklet';
    const next = fit(place);
    scale.set(duration ? withTiming(next.scale, { duration }) : next.scale);
    x.set(duration ? withTiming(next.x, { duration }) : next.x);
    y.set(duration ? withTiming(next.y, { duration }) : next.y);
  };
  const current = (): Place => {
    'worklet';
    return { scale: scale.get(), x: x.get(), y: y.get() };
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
      move(zoomAt(start.get(), start.get().scale * event.scale, focus));
    })
    // Fingers that stay go on moving the picture from where it is now.
    .onEnd(remember);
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
      move(isClose ? FITTING : zoomAt(current(), TAPPED_SCALE, centre(event)), DURATION);
    });

  useWheel(frame, ({ factor, ...point }) => move(zoomAt(current(), scale.get() * factor, centre(point))));

  const placed = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
  }));

  return (
    <GestureDetector gesture={Gesture.Race(doubleTap, pinch, pan)}>
      <View
        ref={frame}
        onLayout={({ nativeEvent: { layout } }) => {
          box.set({ width: layout.width, height: layout.height });
          move(current());
        }}
        style={styles.frame}
        testID="image-viewer"
      >
        <Animated.View style={[styles.picture, placed]} testID="image-viewer-picture">
          <Image
            source={source}
            contentFit="contain"
            draggable={false}
            accessibilityLabel={accessibilityLabel}
            onLoad={({ source: { width, height } }) => {
              picture.set({ width: width || 1, height: height || 1 });
              onLoad?.();
            }}
            onError={onError}
            style={styles.picture}
          />
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, alignSelf: 'stretch', overflow: 'hidden' },
  picture: { width: '100%', height: '100%' },
});
