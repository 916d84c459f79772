import type { Situation } from './situation';

const MINUTE = 60_000;

/** Whether the user may take a message back, and still in time. */
export function canDelete({ message, tmid, user, isReadOnly, settings, granted }: Situation): boolean {
  // The head of a thread can't go while the thread is open.
  if (isReadOnly || tmid === message.id) return false;
  if (granted['force-delete-message']) return true;
  const isOwn = message.u?._id === user.id;
  if (!granted['delete-message'] && !(settings.Message_AllowDeleting && isOwn)) return false;
  const limit = Number(settings.Message_AllowDeleting_BlockDeleteInMinutes ?? 0);
  if (!limit) return true;
  return Boolean(message.ts) && Math.floor((Date.now() - message.ts.getTime()) / MINUTE) < limit;
}
