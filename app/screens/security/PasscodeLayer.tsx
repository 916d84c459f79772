import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { FadeInView, Overlay } from '@/ui/overlay';

type Props = { children: ReactNode; label: string; onBack?: () => void; testID: string };

/** Covers the whole window. */
export const PasscodeLayer = ({ children, label, onBack, testID }: Props) => (
  <Overlay label={label} onBack={onBack}>
    {/* The first thing that can hold the focus gets it: no key looks chosen. */}
    <FadeInView tabIndex={-1} style={styles.layer} testID={testID}>
      {children}
    </FadeInView>
  </Overlay>
);

const styles = StyleSheet.create({ layer: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 } });
