import type { AfterComposing } from './afterComposing.types';

/** Android's keyboards compose Latin words too, and end none before a blank. */
const composesAll = /Android/.test(window.navigator.userAgent);

let field: EventTarget | null = null;
const waiting = new Set<() => void>();

// A field that is taken away need not tell the end.
const isComposing = () => !!field && field === document.activeElement;

window.addEventListener(
  'compositionstart',
  ({ target }) => {
    if (!composesAll) field = target;
  },
  true,
);
const end = () => {
  field = null;
  // The composed text is told first, and calls off what was to be asked for its beginning.
  setTimeout(() => {
    if (isComposing()) return;
    const due = [...waiting];
    waiting.clear();
    due.forEach((run) => run());
  });
};
window.addEventListener('compositionend', end, true);
// It may come back, as from behind the screen lock.
window.addEventListener('focus', end, true);

export const afterComposing: AfterComposing = (run) => {
  if (isComposing()) waiting.add(run);
  else run();
  return () => void waiting.delete(run);
};
