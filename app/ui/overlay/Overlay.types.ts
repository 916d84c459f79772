import type { ReactNode } from 'react';

export type OverlayProps = {
  children: ReactNode;
  /** The back key, or Escape. The overlay never lets it through to what lies below. */
  onBack?: () => void;
};
