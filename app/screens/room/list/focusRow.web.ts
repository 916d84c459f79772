import { isFocusLost } from '@/ui/focus';

export async function focusRow(row: unknown) {
  // Whoever writes goes on writing, and a phone's keyboard stays as it is.
  if (!isFocusLost() && document.activeElement!.matches('input, textarea')) return;
  (row as HTMLElement | null)?.querySelector<HTMLElement>('[tabindex="0"]')?.focus({ preventScroll: true });
}
