import i18n from '@/i18n';

/** How a screen reader tells what a counter shows; nothing where there is none. */
export const sayUnread = (count: number): string | undefined =>
  count > 0 ? `${count} ${i18n.t(count === 1 ? 'alert' : 'alerts')}` : undefined;
