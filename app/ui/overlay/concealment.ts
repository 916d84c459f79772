import { createContext, useContext, useState } from 'react';

/** Whether what is drawn here is concealed, as behind the screen lock. */
export const Concealment = createContext(false);

/** Whether a layer may open: one that is asked for while the app is concealed waits for the end of that. */
export function useMayOpen(): boolean {
  const isConcealed = useContext(Concealment);
  const [mayOpen, setMayOpen] = useState(!isConcealed);
  if (!isConcealed && !mayOpen) setMayOpen(true);
  return mayOpen;
}
