import { useEffect } from 'react';
import type { ViewProps } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

const DURATION = 200;

/** Fades in when it is first drawn. Can hold the keyboard's focus from the start. */
export function FadeInView({ opacity: to = 1, style, ...props }: ViewProps & { opacity?: number }) {
  const opacity = useSharedValue(0);
  const fading = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  useEffect(() => {
    opacity.set(withTiming(to, { duration: DURATION, easing: Easing.linear }));
  }, [opacity, to]);

  return <Animated.View style={[style, fading]} {...props} />;
}
