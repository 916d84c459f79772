import { createContext } from 'react';

/** Whether a layer has taken over the keyboard's focus. Until then the one below would take it back. */
export const Shown = createContext(true);
