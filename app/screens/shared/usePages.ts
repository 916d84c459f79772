import { useEffect, useMemo, useSyncExternalStore } from 'react';

import { afterTyping } from '@/lib/afterTyping';

import { createPages, type LoadPage } from './pages';
import { useOnceConnected } from './useOnceConnected';

type Options = {
  /** How many items are asked for at once. */
  size: number;
  /** How long to wait before the first request, as while the user types. */
  pause?: number;
};

/** The list that `load` brings page by page. Another function begins another list; without one there is nothing. */
export function usePages<I extends { _id: string }>(
  load: LoadPage<I> | undefined,
  { size, pause = 0 }: Options,
) {
  const pages = useMemo(() => createPages(load, size), [load, size]);
  const state = useSyncExternalStore(pages.subscribe, pages.getState);

  useEffect(() => afterTyping(pages.begin, pause), [pages, pause]);

  useOnceConnected(!!state.error, pages.retryUnasked, state.error);

  return { ...state, ...pages };
}

export type PagesShown<I extends { _id: string }> = ReturnType<typeof usePages<I>>;
