/*
 * Draws a button that opens a menu of further choices next to itself. A press measures the button
 * in the window, and the stored place both opens the overlay and tells Menu where to stand;
 * clearing it closes the menu. Menu works out its own height and position from the number of
 * options and the size of the window. A choice closes the menu before it is handed to the caller.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { Backdrop } from '@/ui/Backdrop';
import { CustomIcon } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { FadeInView, Overlay } from '@/ui/overlay';
import { Touchable } from '@/ui/Touchable';
import { useLedAway } from '@/ui/useLedAway';

import { KitTextView } from './KitTextView';
import type { KitControl } from './readBlocks';

/**
 * The sizes are fixed so that the menu can be placed by arithmetic before it has been laid out.
 */
const WIDTH = 220;
const ROW = 48;
const GAP = 8;
/**
 * Further rows are reached by scrolling.
 */
const MOST_ROWS = 6;

type Place = { x: number; y: number; width: number; height: number };

type Props = {
  /**
   * Taken from the overflow control itself, so the options keep their content as well as their
   * label.
   */
  options: Extract<KitControl, { type: 'overflow' }>['options'];
  isLoading: boolean;
  onChoose: (value: unknown) => void;
  testID: string;
};

/** A button behind which further choices wait. */
export function Overflow({ options, isLoading, onChoose, testID }: Props) {
  const { bodyText } = useColors();
  const button = useRef<View>(null);
  // Undefined means closed. The place is measured anew at each press, as the button may have
  // scrolled since.
  const [anchor, setAnchor] = useState<Place>();
  const close = () => setAnchor(undefined);
  useLedAway(close);

  return (
    <>
      <Touchable
        ref={button}
        onPress={() =>
          button.current?.measureInWindow((x, y, width, height) => setAnchor({ x, y, width, height }))
        }
        accessibilityLabel={i18n.t('Actions')}
        style={styles.button}
        testID={testID}
      >
        {isLoading ? (
          <LoadingIndicator style={styles.busy} />
        ) : (
          <CustomIcon name="kebab" size={18} color={bodyText} />
        )}
      </Touchable>
      {anchor && (
        <Overlay label={i18n.t('Actions')} onBack={close}>
          <Backdrop onPress={close} />
          <Menu
            anchor={anchor}
            options={options}
            onChoose={(value) => {
              // The overlay goes first, so whatever the choice sets off does not happen beneath an
              // open menu.
              close();
              onChoose(value);
            }}
          />
        </Overlay>
      )}
    </>
  );
}

/** Below its button, or above where there is no room; always inside the window. */
function Menu({ anchor, options, onChoose }: Pick<Props, 'options' | 'onChoose'> & { anchor: Place }) {
  const { focusedBackground, borderColor } = useColors();
  const window = useDimensions();
  // Three options give 144, and nine give 288, the height of six rows.
  const height = Math.min(options.length, MOST_ROWS) * ROW;
  const below = anchor.y + anchor.height;
  // In a window 800 high, a button at 600 with height 44 ends at 644. Three rows need 644 + 144 +
  // 8 = 796 and go below; four would need 844, so the menu starts at 600 - 192 = 408. GAP is the
  // least top when it goes above.
  const top = below + height + GAP > window.height ? Math.max(GAP, anchor.y - height) : below;
  // Lines up the right edges, then keeps GAP to both sides. In a window 390 wide, a button at 330
  // with width 44 gives 154; one at 20 gives -156, which becomes 8; the largest value allowed is
  // 162.
  const left = Math.min(Math.max(GAP, anchor.x + anchor.width - WIDTH), window.width - WIDTH - GAP);
  return (
    <FadeInView
      role="menu"
      style={[styles.menu, { top, left, height, backgroundColor: focusedBackground, borderColor }]}
    >
      <ScrollView>
        {options.map(({ content, label, value }, index) => (
          <View key={String(value)}>
            {index > 0 && <List.Separator />}
            <Touchable
              onPress={() => onChoose(value)}
              accessibilityRole="menuitem"
              accessibilityLabel={label}
              style={styles.row}
            >
              <KitTextView item={content} />
            </Touchable>
          </View>
        ))}
      </ScrollView>
    </FadeInView>
  );
}

/**
 * The menu is cut off at its border, so rows do not stick out of the rounded corners.
 */
const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  busy: { padding: 0 },
  menu: {
    position: 'absolute',
    width: WIDTH,
    borderRadius: 8,
    borderWidth: StyleSheet.hairlineWidth,
    boxShadow: '0 4px 16px rgba(0,0,0,0.2)',
    overflow: 'hidden',
  },
  row: { minHeight: ROW - 1, justifyContent: 'center', paddingHorizontal: 16, outlineOffset: -2 },
});
