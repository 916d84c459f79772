import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { logError } from '@/lib/log';
import { device } from '@/platform/device';
import { isExtension } from '@/platform/extensionWindow';
import { shareBridge } from '@/platform/shareBridge';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { FadeInView, Overlay } from '@/ui/overlay';
import { Touchable } from '@/ui/Touchable';

type Props = {
  children: ReactNode;
  label: string;
  /** Absent where the user can't do without. */
  onClose?: () => void;
  testID: string;
};

/** No swipe closes the share window of iOS: whoever doesn't get in would not get back to their other app. */
const closeWindow = isExtension
  ? () => void shareBridge.forget().catch(logError).finally(shareBridge.close)
  : undefined;

/** Covers the whole window. */
export function PasscodeLayer({ children, label, onClose = closeWindow, testID }: Props) {
  const { passcodePrimary } = useColors();
  return (
    <Overlay label={label} onBack={onClose}>
      {/* The first thing that can hold the focus gets it: no key looks chosen. */}
      <FadeInView tabIndex={-1} style={styles.layer} testID={testID}>
        {children}
        {onClose && (
          <Touchable
            onPress={onClose}
            hitSlop={8}
            accessibilityLabel={i18n.t('Close')}
            style={styles.close}
            testID={`${testID}-close`}
          >
            <CustomIcon name="close" size={30} color={passcodePrimary} />
          </Touchable>
        )}
      </FadeInView>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 },
  close: { position: 'absolute', start: 15, top: device.hasNotch ? 50 : 30 },
});
