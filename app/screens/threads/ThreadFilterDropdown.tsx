/*
 * Shows the thread filters in a panel that slides down over a shaded list. A single progress value
 * drives both the shade and the panel, from 0 when hidden to 1 when open. Closing takes two steps:
 * isClosing turns the animation back, and a timer of the same length then calls onClose, upon
 * which the parent can unmount it. The backdrop, the top row and the back button all close it this
 * way.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { system } from '@/platform/system';
import { useColors } from '@/theme';
import { Backdrop } from '@/ui/Backdrop';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';
import { useSheetKeys } from '@/ui/useSheetKeys';

import { FilterRow } from './FilterRow';
import { type Filter, FILTERS } from './filters';

/**
 * The duration is also that of the timer below, so onClose isn't called before the panel has had
 * time to leave.
 */
const TIMING = { duration: 200, easing: Easing.inOut(Easing.quad) };
const OUT_OF_SIGHT = -300;

type Props = { current: Filter; onSelect: (filter: Filter) => void; onClose: () => void };

/** The choice of what is shown, which comes down over the list. It stays until it is closed. */
export function ThreadFilterDropdown({ current, onSelect, onClose }: Props) {
  const { backdropColor, backdropOpacity, backgroundColor, separatorColor } = useColors();
  const panel = useRef<View>(null);
  const [isClosing, setClosing] = useState(false);
  // Only starts the closing. Calling onClose directly would let the parent take the panel away
  // before it has slid out.
  const close = () => setClosing(true);
  useSheetKeys(panel, isClosing);

  const progress = useSharedValue(0);
  useEffect(() => {
    // On mounting this runs from 0 to 1. If it is closed halfway, the animation turns back from
    // the value reached so far.
    progress.set(withTiming(isClosing ? 0 : 1, TIMING));
  }, [progress, isClosing]);
  // The shade ends at the theme's opacity, not at 1, so the list stays visible beneath it.
  const fading = useAnimatedStyle(() => ({ opacity: progress.get() * backdropOpacity }));
  // At progress 0 the panel is moved by -300, at 0.5 by -150 and at 1 not at all.
  const sliding = useAnimatedStyle(() => ({
    transform: [{ translateY: (1 - progress.get()) * OUT_OF_SIGHT }],
  }));

  // Calls the latest onClose without being a dependency. The parent passes a new function on each
  // render, which would otherwise start the timer over.
  const onClosed = useEffectEvent(onClose);
  useEffect(() => {
    if (!isClosing) return;
    const timer = setTimeout(() => onClosed(), TIMING.duration);
    // If the component is unmounted early, onClose is not called any more.
    return () => clearTimeout(timer);
  }, [isClosing]);

  useEffect(() => {
    const back = system.onBackPress(() => {
      close();
      // Tells that the press was dealt with, so it closes the panel and doesn't also leave the
      // screen. Registering once is enough, because close uses nothing but a state setter.
      return true;
    });
    return () => back.remove();
  }, []);

  // Later children lie over earlier ones: first the shade, then the area that takes presses, then
  // the panel, whose rows therefore get their own presses.
  return (
    <View style={[StyleSheet.absoluteFill, styles.place]}>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor }, fading]} />
      <Backdrop onPress={close} testID="thread-filter-backdrop" />
      <Animated.View style={sliding}>
        <View
          ref={panel}
          role="radiogroup"
          tabIndex={-1}
          style={[
            sharedStyles.separatorBottom,
            styles.panel,
            { backgroundColor, borderColor: separatorColor },
          ]}
        >
          <FilterRow
            text={FILTERS[current].shown}
            icon="filter"
            onPress={close}
            testID="thread-filter-close"
          />
          <List.Separator />
          {(Object.keys(FILTERS) as Filter[]).map((filter) => (
            <FilterRow
              key={filter}
              text={FILTERS[filter].option}
              icon={filter === current ? 'check' : undefined}
              onPress={() => onSelect(filter)}
              choice={{ role: 'radio', checked: filter === current }}
              testID={`thread-filter-${filter}`}
            />
          ))}
        </View>
      </Animated.View>
    </View>
  );
}

/**
 * Clipping keeps the panel from showing above this area while it is still partly outside.
 */
const styles = StyleSheet.create({
  place: { overflow: 'hidden' },
  panel: { outlineStyle: 'solid', outlineWidth: 0 },
});
