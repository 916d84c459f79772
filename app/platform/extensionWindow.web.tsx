import type { ReactNode } from 'react';

export const isExtension = false;

/** A page finds its window by itself. */
export const ExtensionWindow = ({ children }: { children: ReactNode }) => children;
