import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import i18n from '@/i18n';
import { layoutDirection } from '@/platform/layoutDirection';
import { useColors } from '@/theme';
import { useActionSheet } from '@/ui/ActionSheet';
import { contextMenuProps } from '@/ui/contextMenu';
import { Touchable } from '@/ui/Touchable';
import { useOwnMovements } from '@/ui/useOwnMovements';

import { ROW_HEIGHT } from './constants';
import type { RoomActions } from './RoomAction';
import { RowActions } from './RowActions';
import { DRAG_FROM, followFinger, releaseSwipe, type SwipeAction } from './swipe';

const SPRING = { stiffness: 500, damping: 45, overshootClamping: true };

type Props = {
  /** Uncovered by a swipe, and offered to those who can't swipe. Without them the row stays in its place. */
  actions?: RoomActions;
  onPress: () => void;
  onLongPress?: () => void;
  /** The room is the one open beside the list. */
  isFocused: boolean;
  accessibilityLabel: string;
  testID: string;
  children: ReactNode;
};

/** The surface of a row: pressed, held, or pulled aside to uncover what can be done with the room. */
export function SwipeableRow({
  actions,
  onPress,
  onLongPress,
  isFocused,
  accessibilityLabel,
  testID,
  children,
}: Props) {
  const colors = useColors();
  const { showActionSheet } = useActionSheet();
  const isRTL = layoutDirection.isRTL();
  const touchedAt = useSharedValue(0);
  const rest = useSharedValue(0);
  const offset = useSharedValue(0);
  const isDragged = useSharedValue(false);
  // Closed rows, which are nearly all, do without the buttons.
  const [hasActions, setHasActions] = useState(false);
  const row = useRef<View>(null);
  useOwnMovements(row, 'sideways');

  const settle = (to: number) => {
    'worklet';
    rest.set(to);
    const onArrival = (finished?: boolean) => {
      'worklet';
      if (finished && to === 0) scheduleOnRN(setHasActions, false);
    };
    offset.set(withSpring(to, SPRING, onArrival));
  };
  const close = () => settle(0);
  const act = (action: SwipeAction) => actions?.[action].onPress();

  const listed = Object.values(actions ?? {});
  const openMenu = () =>
    showActionSheet({
      options: listed.map(({ text, ...action }) => ({ ...action, title: i18n.t(text) })),
      hasCancel: true,
    });

  const pan = Gesture.Pan()
    .enabled(Boolean(actions))
    .activeOffsetX([-DRAG_FROM, DRAG_FROM])
    .onBegin(({ absoluteX }) => {
      touchedAt.set(absoluteX);
      isDragged.set(false);
    })
    .onStart(() => {
      isDragged.set(true);
      scheduleOnRN(setHasActions, true);
    })
    // The gesture's own count starts only where the drag was recognised.
    .onUpdate(({ absoluteX }) => offset.set(rest.get() + followFinger(absoluteX - touchedAt.get())))
    .onEnd(({ absoluteX }) => {
      const release = releaseSwipe(rest.get(), absoluteX - touchedAt.get(), isRTL);
      if (release.action) scheduleOnRN(act, release.action);
      settle(release.rest);
      // A browser sends a click right after the drag: it must not press anything.
      setTimeout(() => isDragged.set(false));
    });

  const press = (onClosedRow?: () => void) => {
    if (isDragged.get()) return;
    if (rest.get() === 0) onClosedRow?.();
    else close();
  };

  const position = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  return (
    <GestureDetector gesture={pan} touchAction="pan-y">
      <View ref={row} style={styles.row}>
        <Animated.View style={position}>
          <Touchable
            onPress={() => press(onPress)}
            // Without a use for it, a press may take as long as it likes.
            onLongPress={onLongPress && (() => press(onLongPress))}
            {...contextMenuProps(onLongPress ?? (actions && openMenu), i18n.t('Actions'))}
            {...(actions && {
              accessibilityActions: listed.map(({ text }) => ({ name: text, label: i18n.t(text) })),
              onAccessibilityAction: ({ nativeEvent: { actionName } }) =>
                listed.find(({ text }) => text === actionName)?.onPress(),
            })}
            accessibilityLabel={accessibilityLabel}
            aria-current={isFocused ? 'true' : undefined}
            style={{ backgroundColor: isFocused ? colors.chatComponentBackground : colors.backgroundColor }}
            pressedStyle={{ backgroundColor: colors.bannerBackground }}
            testID={testID}
          >
            {children}
          </Touchable>
          {hasActions && actions && (
            <RowActions
              actions={actions}
              onPress={(action) => {
                if (isDragged.get()) return;
                action.onPress();
                close();
              }}
              offset={offset}
              isRTL={isRTL}
            />
          )}
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({ row: { height: ROW_HEIGHT, overflow: 'hidden' } });
