import type { ReactNode } from 'react';

/** A page finds its window by itself. */
export const ExtensionWindow = ({ children }: { children: ReactNode }) => children;
