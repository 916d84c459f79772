import type { ReactNode } from 'react';

export type OnlyInFrontProps = { children: ReactNode };
