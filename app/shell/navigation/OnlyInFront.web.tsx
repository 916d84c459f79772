import { useIsFocused } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { isByKey, isFocusLost } from '@/ui/focus';

import type { OnlyInFrontProps } from './OnlyInFront.types';

/** The navigator draws a screen's header beside the screen, in one card with it. */
const findCard = (screen: HTMLElement) => screen.parentElement!.parentElement!;

/**
 * The screens that lie in front in their navigators, one within another. Each that has just come there is with what had the
 * focus when it was covered.
 */
const inFront = new Map<HTMLElement, HTMLElement | null>();

const isInApp = (element: Element | null) => Boolean(element?.closest('#root'));

/** What last had the focus in the app. A menu is drawn beside it, and still has the focus as it leads to another screen. */
let lastInApp: Element | null = null;
document.addEventListener('focusin', ({ target }) => {
  if (isInApp(target as Element)) lastInApp = target as Element;
});

/** How long a screen may take to be made visible, and to choose a field of its own. */
const SETTLING = 50;

function findFocus() {
  // Not behind an open sheet.
  const screens = [...inFront.keys()].filter((screen) => !screen.closest('[aria-hidden="true"]'));
  const innermost = screens.find(
    (screen) => !screens.some((other) => other !== screen && screen.contains(other)),
  );
  for (const place of [...inFront.values(), innermost]) {
    if (!isFocusLost()) return;
    place?.focus({ preventScroll: true });
  }
}

/** Whatever had the focus may vanish. A field that was left on purpose is still there, and the next key goes on from it. */
document.addEventListener('focusout', ({ target }) => {
  setTimeout(() => {
    if (!(target as HTMLElement).getClientRects().length) findFocus();
  }, SETTLING);
});

/**
 * Keeps the keyboard out of a screen while another lies over it. The focus goes into the screen that comes to the front,
 * and there back to where it was, unless something in front has it.
 */
export function OnlyInFront({ children, label, isCovered = false, hasHeader = false }: OnlyInFrontProps) {
  const screen = useRef<View>(null);
  const last = useRef<HTMLElement | null>(null);
  const isInFront = useIsFocused() && !isCovered;

  useLayoutEffect(() => {
    const element = screen.current as unknown as HTMLElement;
    if (isInFront) {
      inFront.set(element, last.current);
      const timer = setTimeout(() => {
        findFocus();
        inFront.set(element, null);
      }, SETTLING);
      return () => {
        inFront.delete(element);
        clearTimeout(timer);
      };
    }
    const { activeElement } = document;
    const focused = activeElement === document.body || isInApp(activeElement) ? activeElement : lastInApp;
    const covered = hasHeader ? findCard(element) : element;
    last.current = covered.contains(focused) ? (focused as HTMLElement) : null;
    covered.inert = true;
    return () => {
      covered.inert = false;
    };
  }, [isInFront, hasHeader]);

  // Beside the rooms list a room takes the place of another on the same screen.
  const subject = useRef(label);
  useEffect(() => {
    if (subject.current === label) return;
    subject.current = label;
    if (!isInFront || !isByKey()) return;
    const timer = setTimeout(() => {
      const element = screen.current as unknown as HTMLElement;
      if (!element.contains(document.activeElement)) element.focus({ preventScroll: true });
    }, 2 * SETTLING);
    return () => clearTimeout(timer);
  }, [label, isInFront]);

  return (
    <View
      ref={screen}
      tabIndex={-1}
      role={label ? 'group' : undefined}
      aria-label={label}
      style={styles.screen}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 } });
