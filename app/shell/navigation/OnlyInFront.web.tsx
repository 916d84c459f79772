import { useIsFocused } from '@react-navigation/native';
import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { isFocusLost } from '@/ui/focus';

import type { OnlyInFrontProps } from './OnlyInFront.types';

/** The navigator draws a screen's header beside the screen, in one card with it. */
const findCard = (screen: HTMLElement) => screen.parentElement!.parentElement!;

/** The screens that lie in front in their navigators, one within another. */
const inFront = new Set<HTMLElement>();

/** How long a screen may take to be made visible, and to choose a field of its own. */
const SETTLING = 50;

/** Whatever had the focus may vanish. */
function catchFocus({ target }: FocusEvent) {
  setTimeout(() => {
    // A field that was left on purpose is still there, and the next key goes on from it.
    if (!isFocusLost() || (target as HTMLElement).getClientRects().length) return;
    // Not behind an open sheet.
    const screens = [...inFront].filter((screen) => !screen.closest('[aria-hidden="true"]'));
    const innermost = screens.find(
      (screen) => !screens.some((other) => other !== screen && screen.contains(other)),
    );
    innermost?.focus({ preventScroll: true });
  }, SETTLING);
}
document.addEventListener('focusout', catchFocus);

/**
 * Keeps the keyboard out of a screen while another lies over it. The focus goes into the screen that comes to the front,
 * and there back to where it was, unless something in front has it.
 */
export function OnlyInFront({ children, isCovered = false, hasHeader = false }: OnlyInFrontProps) {
  const screen = useRef<View>(null);
  const last = useRef<HTMLElement | null>(null);
  const isInFront = useIsFocused() && !isCovered;

  useLayoutEffect(() => {
    const element = screen.current as unknown as HTMLElement;
    if (isInFront) {
      inFront.add(element);
      const timer = setTimeout(() => {
        if (!isFocusLost()) return;
        last.current?.focus({ preventScroll: true });
        if (isFocusLost()) element.focus({ preventScroll: true });
      }, SETTLING);
      return () => {
        inFront.delete(element);
        clearTimeout(timer);
      };
    }
    const { activeElement } = document;
    const covered = hasHeader ? findCard(element) : element;
    last.current = covered.contains(activeElement) ? (activeElement as HTMLElement) : null;
    covered.inert = true;
    return () => {
      covered.inert = false;
    };
  }, [isInFront, hasHeader]);

  return (
    <View ref={screen} tabIndex={-1} style={styles.screen}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 } });
