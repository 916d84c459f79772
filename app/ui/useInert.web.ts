import { useEffect, useLayoutEffect } from 'react';

import type { UseInert } from './useInert.types';

// A browser doesn't heed `aria-hidden` around what has the focus, as whatever opened a sheet has at first.
export const useInert: UseInert = (view, isInert) => {
  const set = (value: boolean) =>
    (view.current as unknown as HTMLElement | null)?.toggleAttribute('inert', value);
  // Only once the sheet has noted where the focus was, and gone before it is led back there.
  useEffect(() => {
    if (isInert) set(true);
  });
  useLayoutEffect(() => {
    if (!isInert) set(false);
  });
};
