import { useEffect } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';

import type { ConcealableProps } from './Concealable.types';
import { Concealment } from './concealment';

/** Can be made to vanish with all that it holds, and comes back as it was. */
export function Concealable({ children, isConcealed }: ConcealableProps) {
  useEffect(() => {
    if (isConcealed) Keyboard.dismiss();
  }, [isConcealed]);
  return (
    <Concealment value={isConcealed}>
      <View aria-hidden={isConcealed} style={[styles.content, isConcealed && styles.concealed]}>
        {children}
      </View>
    </Concealment>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1 },
  concealed: { opacity: 0, pointerEvents: 'none' },
});
