import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import i18n from '@/i18n';

import { Overlay } from './overlay';

const FADE_IN = 1000;
const HALF_PULSE = 500;

/** Blocks the screen while an operation runs. */
export const LoadingModal = memo(function LoadingModal({ visible }: { visible: boolean }) {
  // Kept here, outside the window: only the first showing fades in.
  const opacity = useSharedValue(0);
  const scale = useSharedValue(1);
  const logo = useAnimatedStyle(() => ({ opacity: opacity.get(), transform: [{ scale: scale.get() }] }));

  useEffect(() => {
    if (!visible) return;
    opacity.set(withTiming(1, { duration: FADE_IN }));
    scale.set(
      withRepeat(
        withSequence(withTiming(1.1, { duration: HALF_PULSE }), withTiming(1, { duration: HALF_PULSE })),
        -1,
      ),
    );
    return () => cancelAnimation(scale);
  }, [visible, opacity, scale]);

  if (!visible) return null;
  return (
    <Overlay label={i18n.t('Please_wait')}>
      <View style={styles.layer} testID="loading">
        <Animated.Image
          source={require('@/static/images/logo.png')}
          style={[styles.logo, logo]}
          resizeMode="contain"
        />
      </View>
    </Overlay>
  );
});

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.25)' },
  logo: { width: 100, height: 100 },
});
