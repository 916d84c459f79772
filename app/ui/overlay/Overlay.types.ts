import type { ReactNode } from 'react';

export type OverlayProps = {
  children: ReactNode;
  /** Names the layer to those who can't see it. */
  label: string;
  /** The back key, or Escape. The overlay never lets it through to what lies below. */
  onBack?: () => void;
};
