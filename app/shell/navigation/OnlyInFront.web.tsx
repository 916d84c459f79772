import { useIsFocused } from '@react-navigation/native';
import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import type { OnlyInFrontProps } from './OnlyInFront.types';

/** Keeps the keyboard out of a screen while another lies over it, and then gives the focus back. */
export function OnlyInFront({ children }: OnlyInFrontProps) {
  const screen = useRef<View>(null);
  const isFocused = useIsFocused();

  useLayoutEffect(() => {
    if (isFocused) return;
    const element = screen.current as unknown as HTMLElement;
    const focused = element.contains(document.activeElement) && (document.activeElement as HTMLElement);
    element.inert = true;
    return () => {
      element.inert = false;
      if (focused && document.activeElement === document.body) focused.focus({ preventScroll: true });
    };
  }, [isFocused]);

  return (
    <View ref={screen} style={styles.screen}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
