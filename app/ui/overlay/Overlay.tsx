import { useEffect } from 'react';
import { Modal } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

import { holdKeyCommands } from '@/lib/keyCommands';
import { device } from '@/platform/device';

import { useMayOpen } from './concealment';
import type { OverlayProps } from './Overlay.types';

const stayOpen = () => {};

/** A layer over the whole app, up as long as it is drawn. */
export const Overlay = (props: OverlayProps) => (useMayOpen() ? <Layer {...props} /> : null);

function Layer({ children, onBack = stayOpen }: OverlayProps) {
  useEffect(holdKeyCommands, []);
  // iOS presents one modal window at a time and drops a dialog that comes while another still closes.
  if (device.isIOS) return <FullWindowOverlay>{children}</FullWindowOverlay>;
  return (
    <Modal visible transparent statusBarTranslucent navigationBarTranslucent onRequestClose={onBack}>
      {children}
    </Modal>
  );
}
