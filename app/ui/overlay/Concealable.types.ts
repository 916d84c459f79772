/*
 * Shared by both Concealable twins; isConcealed has no default, so callers must decide.
 */
import type { ReactNode } from 'react';

export type ConcealableProps = { children: ReactNode; isConcealed: boolean };
