import { useContext, useEffect, useEffectEvent, useState } from 'react';
import { Modal, UIManager } from 'react-native';

import { holdKeyCommands } from '@/lib/keyCommands';
import { system } from '@/platform/system';

import { useFocusReturn } from '../useFocusReturn';
import { Concealable } from './Concealable';
import { Concealment, useMayOpen } from './concealment';
import type { OverlayProps } from './Overlay.types';
import { Shown } from './shown';

// With this the modal gives the focus back as it closes. On its own it would also scroll there, away from a message that one
// was led to meanwhile.
Object.assign(UIManager, {
  focus(element: HTMLElement) {
    if (element.tabIndex < 0) element.tabIndex = -1;
    element.focus({ preventScroll: true });
  },
});

/** A layer over the whole app, up as long as it is drawn. Keeps the keyboard's focus inside. */
export const Overlay = (props: OverlayProps) => (useMayOpen() ? <Layer {...props} /> : null);

function Layer({ children, label, onBack }: OverlayProps) {
  const [isShown, setShown] = useState(false);
  const goBack = useEffectEvent(() => onBack?.());
  useEffect(holdKeyCommands, []);
  // The modal itself knows only what had the focus when it opened: a field has given it up by sending a form.
  useFocusReturn();

  // The modal's own closing request comes on top of the key's way to the screens below, not in its place.
  useEffect(() => {
    const subscription = system.onBackPress(() => {
      goBack();
      return true;
    });
    return () => subscription.remove();
  }, []);

  return (
    <Modal visible transparent aria-label={label} onShow={() => setShown(true)}>
      {/* The window is drawn beside the app, not in it. */}
      <Concealable isConcealed={useContext(Concealment)}>
        <Shown value={isShown}>{children}</Shown>
      </Concealable>
    </Modal>
  );
}
