import { useContext, useEffect } from 'react';
import { Modal } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';

import { holdKeyCommands } from '@/lib/keyCommands';
import { device } from '@/platform/device';

import { Concealable } from './Concealable';
import { Concealment, useMayOpen } from './concealment';
import type { OverlayProps } from './Overlay.types';
import { Shown } from './shown';
import { useWindowFocus } from './useWindowFocus';

const stayOpen = () => {};

/** A layer over the whole app, up as long as it is drawn. */
export const Overlay = (props: OverlayProps) => (useMayOpen() ? <Layer {...props} /> : null);

function Layer({ children, onBack = stayOpen }: OverlayProps) {
  useEffect(holdKeyCommands, []);
  // The window is drawn over the app, not in it.
  const content = (
    <Concealable isConcealed={useContext(Concealment)}>
      <Shown value={useWindowFocus()}>{children}</Shown>
    </Concealable>
  );
  // iOS presents one modal window at a time and drops a dialog that comes while another still closes.
  if (device.isIOS) return <FullWindowOverlay>{content}</FullWindowOverlay>;
  return (
    <Modal visible transparent statusBarTranslucent navigationBarTranslucent onRequestClose={onBack}>
      {content}
    </Modal>
  );
}
