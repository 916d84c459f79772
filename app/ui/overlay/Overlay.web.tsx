import { useEffect, useRef } from 'react';
import { Modal } from 'react-native';

import { system } from '@/platform/system';

import type { OverlayProps } from './Overlay.types';

/** A layer over the whole app, up as long as it is drawn. Keeps the keyboard's focus inside. */
export function Overlay({ children, onBack }: OverlayProps) {
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });

  // The modal's own closing request comes on top of the key's way to the screens below, not in its place.
  useEffect(() => {
    const subscription = system.onBackPress(() => {
      latest.current?.();
      return true;
    });
    return () => subscription.remove();
  }, []);

  return (
    <Modal visible transparent>
      {children}
    </Modal>
  );
}
