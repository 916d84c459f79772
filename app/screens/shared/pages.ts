import { logError } from '@/lib/log';

type Item = { _id: string };
type Page<I> = { items: I[]; /** How long the whole list is. */ total: number };
export type LoadPage<I> = (offset: number, count: number) => Promise<Page<I>>;

type Pages<I> = {
  items: I[];
  /** True from the start where there is something to load. */
  isLoading: boolean;
  isComplete: boolean;
  /** The list is being loaded anew under what is shown. */
  isReloading: boolean;
  /** Why the last page did not come. */
  error?: unknown;
  /** The same where the user has asked for it, not the list by itself. */
  complaint?: unknown;
};

/** A list that the server hands out in parts. Only the newest request counts: late answers are dropped. */
export function createPages<I extends Item>(load: LoadPage<I> | undefined, size: number) {
  let state: Pages<I> = { items: [], isLoading: Boolean(load), isComplete: !load, isReloading: false };
  let newest: { offset: number; count: number } | undefined;
  const listeners = new Set<() => void>();

  const set = (change: Partial<Pages<I>>) => {
    state = { ...state, ...change };
    for (const listener of listeners) listener();
  };

  async function ask(offset: number, count: number, error?: unknown, isAsked = true) {
    if (!load) return;
    const request = { offset, count };
    newest = request;
    set({
      isLoading: true,
      isReloading: offset === 0 && state.items.length > 0,
      error,
      complaint: undefined,
    });
    try {
      const page = await load(offset, count);
      if (newest !== request) return;
      const before = state.items.slice(0, offset);
      // The list may have moved on the server since the page before.
      const known = new Set(before.map(({ _id }) => _id));
      const added = page.items.filter((item) => item?._id && !known.has(item._id));
      const isComplete = added.length === 0 || offset + page.items.length >= page.total;
      set({
        items: [...before, ...added],
        isLoading: false,
        isReloading: false,
        isComplete,
        error: undefined,
      });
    } catch (error) {
      logError(error);
      if (newest !== request) return;
      set({ isLoading: false, isReloading: false, error, complaint: isAsked ? error : undefined });
    }
  }

  function loadMore() {
    if ((!state.isLoading || state.error) && !state.isComplete) void ask(state.items.length, size);
  }

  return {
    getState: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    begin() {
      if (!newest) void ask(0, size);
    },
    loadMore,
    /** What is shown stays until the answer, which also brings a further page that is on its way. */
    reload: () =>
      void ask(
        0,
        Math.max(size, state.isLoading && newest ? newest.offset + newest.count : state.items.length),
      ),
    /** Asks once more for what did not come, be it a further page or the list anew, with the reason in sight meanwhile. */
    retry() {
      if (state.error && newest) void ask(newest.offset, newest.count, state.error);
    },
    retryUnasked() {
      if (state.error && newest) void ask(newest.offset, newest.count, state.error, false);
    },
    /** Takes over what is known to have changed on the server. */
    change(update: (items: I[]) => I[]) {
      set({ items: update(state.items) });
      // A page that is on its way may have been cut where the list was longer.
      if (state.isLoading && newest) void ask(newest.offset && state.items.length, newest.count);
      else if (!state.items.length) loadMore();
    },
  };
}
