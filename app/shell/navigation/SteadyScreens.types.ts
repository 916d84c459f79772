import type { ReactNode } from 'react';

/** Keeps the second press of a double one from the screen that the first has brought up, such as one on "back". */
export type SteadyScreensProps = { children: ReactNode };
