import { useAnimatedStyle, useSharedValue, withSequence, withTiming } from 'react-native-reanimated';

const STEPS = [-10, 10, -10, 10, -10, 10, -10, 10, 0];
const DURATION = 500;

/** Answers how to shake whatever is drawn in the style. */
export function useShake() {
  const offset = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  const shake = () =>
    offset.set(withSequence(...STEPS.map((to) => withTiming(to, { duration: DURATION / STEPS.length }))));
  return { style, shake };
}
