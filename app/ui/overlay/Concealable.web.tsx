import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ConcealableProps } from './Concealable.types';
import { Concealment } from './concealment';

/** Out of the page an element forgets how far it was scrolled. */
function keepScrolling(element: HTMLElement) {
  const scrolled = [...element.querySelectorAll('*')]
    .filter(({ scrollTop, scrollLeft }) => scrollTop || scrollLeft)
    .map((part) => ({ part, top: part.scrollTop, left: part.scrollLeft }));
  return () => scrolled.forEach(({ part, ...place }) => part.scrollTo({ ...place, behavior: 'instant' }));
}

/** Takes an element out of the page until the answer is called. */
function takeOut(element: HTMLElement) {
  // A page within the page would start anew, and with it the call that it holds.
  if (element.querySelector('iframe')) {
    element.style.display = 'none';
    return () => {
      element.style.display = '';
    };
  }
  const place = element.parentElement!;
  const focused = element.contains(document.activeElement) ? document.activeElement : null;
  const scrollBack = keepScrolling(element);
  element.remove();
  return () => {
    place.append(element);
    scrollBack();
    // After whatever lay over it has given up the focus.
    requestAnimationFrame(() => (focused as HTMLElement | null)?.focus({ preventScroll: true }));
  };
}

/** Can be made to vanish with all that it holds, and comes back as it was. */
export function Concealable({ children, isConcealed }: ConcealableProps) {
  const content = useRef<View>(null);
  useLayoutEffect(
    () => (isConcealed ? takeOut(content.current as unknown as HTMLElement) : undefined),
    [isConcealed],
  );
  return (
    <Concealment value={isConcealed}>
      {/* What is taken out must not be what React itself would remove. */}
      <View style={styles.content}>
        <View ref={content} style={styles.content}>
          {children}
        </View>
      </View>
    </Concealment>
  );
}

const styles = StyleSheet.create({ content: { flex: 1 } });
