import type { ReactNode } from 'react';

export type OnlyInFrontProps = {
  children: ReactNode;
  /** Said where the focus comes into it. */
  label?: string;
  /** Something other than a screen lies over it. */
  isCovered?: boolean;
  /** Its navigator draws a header above it, which is covered with it. */
  hasHeader?: boolean;
};
