/*
 * Hangs a list of actions over the window and closes it in two steps. Each way out, be it an
 * entry, the backdrop, the back key or a change of the window's width, only sets `isClosing`,
 * which fades the panel. `onClose` follows when the timer runs out, and the parent is then
 * expected to stop drawing the menu. Until that moment the overlay stays up and its rows ignore
 * presses.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';

import { Backdrop } from './Backdrop';
import { CustomIcon, type GlyphName } from './CustomIcon';
import { FadeInView, Overlay } from './overlay';
import { sharedStyles } from './sharedStyles';
import { Touchable } from './Touchable';
import { useLedAway } from './useLedAway';
import { useSheetKeys } from './useSheetKeys';

/**
 * The title is also the row's React key, so no two entries of a menu may share one.
 */
export type MenuEntry = { title: string; icon: GlyphName; onPress: () => void; testID?: string };

type Props = {
  entries: MenuEntry[];
  /** Where the menu hangs: its distance from the window's top and from the side where lines end. */
  top: number;
  end: number;
  onClose: () => void;
};

/** A short menu below the button that opened it, up while it is drawn. */
export function DropDownMenu({ entries, top, end, onClose }: Props) {
  const { backdropColor, buttonText, buttonBackground, headerTintColor } = useColors();
  const panel = useRef<View>(null);
  const [isClosing, setClosing] = useState(false);
  useSheetKeys(panel, isClosing);

  // Lets the timer call the newest `onClose` without the effect depending on it. As a dependency,
  // a parent that passes a new function on each render would restart the wait every time.
  const onClosed = useEffectEvent(onClose);
  useEffect(() => {
    if (!isClosing) return;
    const timer = setTimeout(() => onClosed(), CLOSING);
    // If the parent removes the menu before the time is up, `onClose` is not called any more.
    return () => clearTimeout(timer);
  }, [isClosing]);
  const close = () => setClosing(true);
  useLedAway(close);
  // In a window that has been turned its button stands elsewhere.
  const { width } = useDimensions();
  const [firstWidth] = useState(width);
  // Setting state while rendering makes React render again at once. The check of `isClosing` ends
  // that: a width going from 390 to 844 sets it once, and the next pass skips the line.
  if (width !== firstWidth && !isClosing) setClosing(true);

  return (
    <Overlay label={i18n.t('Actions')} onBack={close}>
      <Backdrop onPress={close} testID="menu-backdrop" />
      <FadeInView opacity={isClosing ? 0 : 1} style={[styles.place, { top, end }]}>
        <View
          ref={panel}
          role="menu"
          tabIndex={-1}
          style={[styles.menu, { backgroundColor: backdropColor, borderColor: buttonBackground }]}
        >
          {entries.map(({ title, icon, onPress, testID }, index) => (
            <Touchable
              key={title}
              accessibilityRole="menuitem"
              accessibilityLabel={title}
              onPress={() => {
                // The rows are still mounted during the fade, and a late press would run an action
                // the user has already chosen or dismissed.
                if (isClosing) return;
                close();
                // Runs right away, not after the fade, so what it opens can appear while the menu
                // is still going.
                onPress();
              }}
              style={[
                styles.row,
                index > 0 && [sharedStyles.separatorTop, { borderTopColor: headerTintColor }],
              ]}
              testID={testID}
            >
              <CustomIcon name={icon} size={18} color={buttonText} />
              <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.title, { color: buttonText }]}>
                {title}
              </Text>
            </Touchable>
          ))}
        </View>
      </FadeInView>
    </Overlay>
  );
}

/** Long enough to keep the second press of a double one from what comes up below. */
const CLOSING = 250;

/**
 * The menu clips what sticks out of it, hence the negative `outlineOffset`, which draws a row's
 * outline inside its edges. At the full width of 280 a title has about 222 left, after borders,
 * padding, icon and gap, and is cut to one line there.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', minWidth: 150, maxWidth: 280 },
  menu: { borderWidth: 1, borderRadius: 8, overflow: 'hidden', outlineStyle: 'solid', outlineWidth: 0 },
  row: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 14,
    outlineOffset: -2,
  },
  title: { flexShrink: 1, fontSize: 14 },
});
