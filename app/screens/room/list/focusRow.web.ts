import { pause } from '@/lib/pause';
import { isFocusLost } from '@/ui/focus';

/** Until then a screen that has just come to the front may not be visible, and takes the focus itself. */
const SETTLED = 150;

export async function focusRow(row: unknown) {
  await pause(SETTLED);
  // Whoever writes goes on writing, and a phone's keyboard stays as it is.
  if (!isFocusLost() && document.activeElement!.matches('input, textarea')) return;
  (row as HTMLElement | null)?.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true });
}
