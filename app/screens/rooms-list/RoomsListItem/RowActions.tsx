import { StyleSheet, Text, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import i18n, { speaksChinese } from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { ROW_HEIGHT } from './constants';
import type { RoomAction, RoomActions } from './RoomAction';
import { ACTION_WIDTH, LONG_SWIPE } from './swipe';

type ButtonProps = { action: RoomAction; backgroundColor: string; onPress: (action: RoomAction) => void };

function ActionButton({ action, backgroundColor, onPress }: ButtonProps) {
  const { icon, text, testID } = action;
  const { buttonText } = useColors();
  const isSmall = !speaksChinese();
  return (
    <Touchable
      onPress={() => onPress(action)}
      // The keyboard would pull a covered button into view.
      tabIndex={-1}
      style={[styles.button, { backgroundColor }]}
      testID={testID}
    >
      <CustomIcon name={icon} size={isSmall ? 18 : 20} color={buttonText} />
      <Text
        numberOfLines={3}
        // The button grows higher with the row, but no wider.
        maxFontSizeMultiplier={isSmall ? 1.1 : 1.3}
        style={[sharedStyles.textSemibold, styles.label, isSmall && styles.smallLabel, { color: buttonText }]}
      >
        {i18n.t(text)}
      </Text>
    </Touchable>
  );
}

type Props = {
  actions: RoomActions;
  onPress: (action: RoomAction) => void;
  /** How far the row stands from its place, to the right. */
  offset: SharedValue<number>;
  isRTL: boolean;
};

/** What a swiped row uncovers. The strips hang on both of its ends and move with it. */
export function RowActions({ actions, onPress, offset, isRTL }: Props) {
  const colors = useColors();

  // Lags behind at first, so that both buttons come in at once; then catches up and covers the other one, to
  // show what letting go will do.
  const hideStyle = useAnimatedStyle(() => {
    const direction = isRTL ? -1 : 1;
    const uncovered = -direction * offset.get();
    const lag = interpolate(uncovered, [0, 2 * ACTION_WIDTH, LONG_SWIPE], [0, ACTION_WIDTH, 0], 'clamp');
    return { transform: [{ translateX: direction * lag }] };
  });

  return (
    <>
      <View style={[styles.strip, styles.before, { backgroundColor: colors.tintColor }]}>
        <ActionButton action={actions.toggleRead} backgroundColor={colors.tintColor} onPress={onPress} />
      </View>
      <View style={[styles.strip, styles.after, { backgroundColor: colors.hideBackground }]}>
        <ActionButton
          action={actions.toggleFavorite}
          backgroundColor={colors.favoriteBackground}
          onPress={onPress}
        />
      </View>
      <Animated.View
        style={[styles.strip, styles.after, { backgroundColor: colors.hideBackground }, hideStyle]}
      >
        <ActionButton action={actions.hide} backgroundColor={colors.hideBackground} onPress={onPress} />
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  strip: { position: 'absolute', top: 0, width: '100%', height: ROW_HEIGHT, flexDirection: 'row' },
  before: { end: '100%', justifyContent: 'flex-end' },
  after: { start: '100%' },
  button: { width: ACTION_WIDTH, height: ROW_HEIGHT, alignItems: 'center', justifyContent: 'center', gap: 2 },
  label: { fontSize: 15 },
  // Three lines of it fit below the icon.
  smallLabel: { fontSize: 11, lineHeight: 13, paddingBottom: 3, marginBottom: -3, textAlign: 'center' },
});
