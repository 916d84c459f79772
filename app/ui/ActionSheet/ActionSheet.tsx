/*
 * Draws the sheet and decides where its upper edge stands. One shared value holds the distance of
 * that edge from the top of the window: a finger sets it during a drag, a timed slide moves it to
 * the resting place otherwise, and the dimming of the backdrop is derived from it. Closing takes
 * two steps: onClose asks the owner, who answers with isClosing, and after the slide out onClosed
 * tells the owner that the sheet can be unmounted.
 */
import { isValidElement, useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { Keyboard, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import { holdKeyCommands } from '@/lib/keyCommands';
import { device } from '@/platform/device';
import { tapLightly } from '@/platform/haptics';
import { system } from '@/platform/system';
import { useColors } from '@/theme';
import { useDimensions, useOrientation } from '@/theme/dimensions';

import { Backdrop } from '../Backdrop';
import { sharedStyles } from '../sharedStyles';
import { Touchable } from '../Touchable';
import { useFreshPresses } from '../useFreshPresses';
import { useLedAway } from '../useLedAway';
import { useSheetKeys } from '../useSheetKeys';
import { ActionSheetItem } from './ActionSheetItem';
import { getSnapPoints, HANDLE_HEIGHT, ITEM_HEIGHT } from './snapPoints';
import type { ActionSheetRecord } from './types';

/**
 * The timer that reports the end of the closing uses this duration too, so the two stay in step.
 */
const SLIDE = { duration: 250, easing: Easing.bezier(0.645, 0.045, 0.355, 1) };
/** A shorter movement of the finger is a press. */
const DRAG_FROM = 5;
/** How much of a flick's speed, in points a second, counts when it is decided where the sheet comes to rest. */
const MOMENTUM = 0.2;

/** Half of a narrower window would be too little for the options, even on a large screen. */
const ROOM_FOR_MARGINS = 560;

/** The line around the sheet takes nothing from the options. */
const EDGE = StyleSheet.hairlineWidth;

type Props = {
  sheet: ActionSheetRecord;
  isClosing: boolean;
  onClose: () => void;
  /** It is out of sight. */
  onClosed: () => void;
};

/** Slides up over everything when it is first drawn, and out again when told to. */
export function ActionSheet({ sheet, isClosing, onClose, onClosed }: Props) {
  const { options = [], customHeader, headerHeight, hasCancel } = sheet;
  const colors = useColors();
  const window = useDimensions();
  const { isLandscape } = useOrientation();
  const { bottom } = useSafeAreaInsets();
  const { width, height } = window;
  // Long ones have two lines.
  const [measuredRows, setMeasuredRows] = useState<number>();
  // Before the first layout each row counts as 48 points, so three make 144. The measured height
  // then replaces the estimate and the resting places are worked out again.
  const rowsHeight = measuredRows ?? options.length * ITEM_HEIGHT;
  const { top, open, closed, fits } = useMemo(
    () =>
      getSnapPoints({
        window: { width, height },
        rowsHeight,
        headerHeight,
        hasCancel,
        bottomInset: bottom,
      }),
    [width, height, rowsHeight, headerHeight, hasCancel, bottom],
  );

  // A new content opens at its own height.
  const [expanded, setExpanded] = useState<ActionSheetRecord>();
  // Keeping the record instead of a flag means that another sheet is not taken for an expanded
  // one, without any reset. Where open equals top there is nothing left to expand.
  const isExpanded = expanded === sheet || open === top;
  const rest = isClosing ? closed : isExpanded ? top : open;

  // Begins at the window's lower edge, out of sight, so the first run of the effect below is what
  // slides the sheet in.
  const position = useSharedValue(closed);
  const [isHeld, setHeld] = useState(false);
  useEffect(() => {
    // During a drag the finger alone moves the sheet. Letting go changes isHeld and runs this
    // again, which brings the sheet back to rest even where the resting place is the same as
    // before.
    if (!isHeld) position.set(withTiming(rest, SLIDE));
  }, [position, rest, isHeld]);

  useEffect(() => {
    if (!isClosing) return;
    // Waits as long as the slide takes. If a sheet is opened anew before that, isClosing turns
    // false and the cleanup stops the timer.
    const timer = setTimeout(onClosed, SLIDE.duration);
    return () => clearTimeout(timer);
  }, [isClosing, onClosed]);

  // Depends on the record, so it also runs when an open sheet takes new content.
  useEffect(() => {
    Keyboard.dismiss();
    tapLightly();
  }, [sheet]);

  // A keyboard that goes makes a browser's window higher, which is no turn.
  const before = useRef({ isLandscape, width });
  useEffect(() => {
    // Both have to differ from the first drawing. A window 400 wide that grows from 350 to 800 in
    // height changes its orientation but not its width, and the sheet stays.
    if (before.current.isLandscape !== isLandscape && before.current.width !== width) onClose();
  }, [isLandscape, width, onClose]);

  // An effect event sees the current isClosing and onClose, so the subscription below is made once
  // and still acts on the latest state. True says that the press has been used; a sheet on its way
  // out answers false.
  const onBack = useEffectEvent(() => {
    if (!isClosing) onClose();
    return !isClosing;
  });
  useEffect(() => {
    const subscription = system.onBackPress(() => onBack());
    return () => subscription.remove();
  }, []);

  const panel = useRef<View>(null);
  useSheetKeys(panel, isClosing);
  useFreshPresses(!isClosing);
  useLedAway(onClose);
  // What holdKeyCommands returns serves as the cleanup, so it runs as soon as the closing starts
  // and not only when the sheet is unmounted.
  useEffect(() => (isClosing ? undefined : holdKeyCommands()), [isClosing]);

  // Gets the place of release plus a fifth of the speed. With rests at 132, 400 and 800, a sheet
  // let go at 300 with 2000 points a second downwards counts as being at 700, and closes.
  const settle = useCallback(
    (y: number) => {
      const points = [top, open, closed];
      const distance = (point: number) => Math.abs(point - y);
      // The strict comparison gives a tie to the earlier point: 600 is as far from 400 as from
      // 800, and the sheet stays open.
      const nearest = points.reduce((best, point) => (distance(point) < distance(best) ? point : best));
      if (nearest === closed) onClose();
      else setExpanded(nearest === top ? sheet : undefined);
    },
    [top, open, closed, sheet, onClose],
  );
  const drag = useMemo(() => {
    const start = { position: 0, touched: 0 };
    return Gesture.Pan()
      .runOnJS(true)
      .minDistance(DRAG_FROM)
      .onBegin(({ absoluteY }) => {
        // The sheet may be caught in the middle of a slide, so the drag starts from where it is
        // and not from where it was going.
        start.position = position.get();
        // Measured in the window: a distance within the sheet would change as the sheet moves
        // under the finger.
        start.touched = absoluteY;
      })
      .onStart(() => setHeld(true))
      .onUpdate(({ absoluteY }) => position.set(Math.max(start.position + absoluteY - start.touched, top)))
      .onEnd(({ velocityY }) => settle(position.get() + velocityY * MOMENTUM))
      .onFinalize(() => {
        // A browser sends a click right after the drag: it must not choose a row.
        setTimeout(() => setHeld(false));
      });
  }, [position, top, settle]);

  const sliding = useAnimatedStyle(() => ({ transform: [{ translateY: position.get() }] }));
  const { backdropOpacity } = colors;
  // With top at 16 and closed at 800, a sheet at 400 gets about half of the full dimming. Clamping
  // keeps positions outside that range from giving more than full or less than none.
  const dimming = useAnimatedStyle(() => ({
    opacity: interpolate(position.get(), [top, closed], [backdropOpacity, 0], 'clamp'),
  }));

  const handle = (
    <View style={styles.handle} testID="action-sheet-handle">
      <View style={[styles.indicator, { backgroundColor: colors.auxiliaryText }]} />
    </View>
  );
  // A bare string can't stand directly in a View, so only an element is let through.
  const header = isValidElement(customHeader) ? customHeader : null;
  // Placed in one of two ways below. Rows that fit belong to the area that can be dragged; others
  // go into a scroll view, and only the handle and header drag, so that the two movements don't
  // compete.
  const rows = (
    <>
      <View role="menu" onLayout={({ nativeEvent }) => setMeasuredRows(nativeEvent.layout.height)}>
        {options.map((option) => (
          <ActionSheetItem key={option.title} item={option} hide={onClose} disabled={isHeld} />
        ))}
      </View>
      {hasCancel ? (
        <Touchable
          onPress={onClose}
          disabled={isHeld}
          style={[
            styles.cancel,
            { backgroundColor: colors.auxiliaryBackground, borderColor: colors.borderColor },
          ]}
          testID="action-sheet-cancel"
        >
          <Text style={[sharedStyles.textMedium, styles.cancelText, { color: colors.bodyText }]}>
            {i18n.t('Cancel')}
          </Text>
        </Touchable>
      ) : null}
    </>
  );

  return (
    // While it leaves, the screen below is already there to be used.
    <View style={[StyleSheet.absoluteFill, { pointerEvents: isClosing ? 'none' : 'auto' }]}>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: colors.backdropColor }, dimming]}>
        <Backdrop onPress={onClose} testID="action-sheet-backdrop" />
      </Animated.View>
      <Animated.View
        ref={panel}
        role="dialog"
        aria-label={i18n.t('Actions')}
        aria-modal
        tabIndex={-1}
        testID="action-sheet"
        style={[
          styles.panel,
          (isLandscape || device.isTablet) && width >= ROOM_FOR_MARGINS && styles.narrow,
          {
            height: height - top + EDGE,
            paddingBottom: bottom,
            backgroundColor: colors.focusedBackground,
            borderColor: colors.borderColor,
          },
          sliding,
        ]}
      >
        {fits ? (
          <GestureDetector gesture={drag}>
            <View>
              {handle}
              {header}
              {rows}
            </View>
          </GestureDetector>
        ) : (
          <>
            <GestureDetector gesture={drag}>
              <View>
                {handle}
                {header}
              </View>
            </GestureDetector>
            <ScrollView
              // Halfway up, the last rows must not lie below the window's edge.
              style={{ marginBottom: isExpanded ? 0 : open - top }}
              scrollEventThrottle={16}
              onScroll={({ nativeEvent }) => {
                // Scrolling in a sheet that is halfway up opens it wide. A bounce at the upper end
                // gives an offset of zero or less and changes nothing.
                if (nativeEvent.contentOffset.y > 0 && !isClosing) setExpanded(sheet);
              }}
            >
              {rows}
            </ScrollView>
          </>
        )}
      </Animated.View>
    </View>
  );
}

/**
 * The heights here have to agree with what getSnapPoints adds up: the cancel button takes 48 and
 * two margins of 8, which are the 64 counted there. If they differ, the panel is too high or cuts
 * off its content.
 */
const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    top: -EDGE,
    start: 0,
    end: 0,
    borderTopStartRadius: 16,
    borderTopEndRadius: 16,
    // Sets it off from a black screen.
    borderTopWidth: EDGE,
    overflow: 'hidden',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  narrow: { start: '25%', end: '25%' },
  handle: { height: HANDLE_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  indicator: { width: 40, height: 4, borderRadius: 2 },
  cancel: {
    height: ITEM_HEIGHT,
    marginVertical: 8,
    marginHorizontal: 16,
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    alignItems: 'center',
    justifyContent: 'center',
  },
  cancelText: { fontSize: 16 },
});
