import type { OnlyInFrontProps } from './OnlyInFront.types';

/** On a phone the system leads the focus. */
export const OnlyInFront = ({ children }: OnlyInFrontProps) => children;
