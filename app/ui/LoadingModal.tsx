import { memo, useEffect, useState } from 'react';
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

import { Button } from './Button';
import { Overlay } from './overlay';

const FADE_IN = 1000;
const HALF_PULSE = 500;
/** Most operations have ended by then. */
const WAY_OUT_AFTER = 5000;

type Props = {
  visible: boolean;
  /** The user waits no longer. Without it the operation goes on, and its end is told when it comes. */
  onLeave?: () => void;
};

/** Blocks the screen while an operation runs. From one that takes long there is a way out. */
export const LoadingModal = memo(function LoadingModal({ visible, onLeave }: Props) {
  const [stage, setStage] = useState<'covered' | 'leavable' | 'left'>('covered');
  if (!visible && stage !== 'covered') setStage('covered');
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

  useEffect(() => {
    if (!visible) return;
    const timer = setTimeout(() => setStage('leavable'), WAY_OUT_AFTER);
    return () => clearTimeout(timer);
  }, [visible]);

  if (!visible || stage === 'left') return null;
  const leave = () => {
    setStage('left');
    onLeave?.();
  };
  return (
    <Overlay label={i18n.t('Please_wait')} onBack={stage === 'leavable' ? leave : undefined}>
      <View style={styles.layer} testID="loading">
        <Animated.Image
          source={require('@/static/images/logo.png')}
          style={[styles.logo, logo]}
          resizeMode="contain"
        />
        {stage === 'leavable' && (
          <Button
            title={i18n.t('Close')}
            type="secondary"
            onPress={leave}
            style={styles.wayOut}
            testID="loading-leave"
          />
        )}
      </View>
    </Overlay>
  );
});

const styles = StyleSheet.create({
  layer: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.25)' },
  logo: { width: 100, height: 100 },
  // Out of the logo's way, which stays in the middle.
  wayOut: { position: 'absolute', bottom: '25%', minWidth: 120 },
});
