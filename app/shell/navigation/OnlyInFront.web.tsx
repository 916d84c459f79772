import { useIsFocused } from '@react-navigation/native';
import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import type { OnlyInFrontProps } from './OnlyInFront.types';

/** Whether nothing that can be used holds the keyboard's focus. */
const isFocusLost = () =>
  document.activeElement === document.body || Boolean(document.activeElement?.closest('[inert]'));

/**
 * Keeps the keyboard out of a screen while another lies over it. The focus goes into the screen that comes to the front,
 * and there back to where it was, unless something in front has it.
 */
export function OnlyInFront({ children, isCovered = false }: OnlyInFrontProps) {
  const screen = useRef<View>(null);
  const last = useRef<HTMLElement | null>(null);
  const isInFront = useIsFocused() && !isCovered;

  useLayoutEffect(() => {
    const element = screen.current as unknown as HTMLElement;
    if (isInFront) {
      // The screen is made visible only after this, and may choose a field of its own.
      const timer = setTimeout(() => {
        if (!isFocusLost()) return;
        last.current?.focus({ preventScroll: true });
        if (isFocusLost()) element.focus({ preventScroll: true });
      }, 50);
      return () => clearTimeout(timer);
    }
    const { activeElement } = document;
    last.current = element.contains(activeElement) ? (activeElement as HTMLElement) : null;
    element.inert = true;
    return () => {
      element.inert = false;
    };
  }, [isInFront]);

  return (
    <View ref={screen} tabIndex={-1} style={styles.screen}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 } });
