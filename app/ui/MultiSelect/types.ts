import type { ReactNode } from 'react';

/** One thing to choose. Its value is told apart by strict equality. */
export type Choice = {
  label: string;
  value: unknown;
  imageUrl?: string;
  /** Draws what stands in place of a plain picture. */
  renderImage?: (size: number) => ReactNode;
};
