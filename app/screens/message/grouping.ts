import { MessageStatus } from '@/lib/messageStatus';

import type { RowMessage } from './MessageContext';

/** What the rules read of a message. */
export type Grouped = Pick<RowMessage, 'id' | 'ts' | 'u' | 'status' | 'groupable'> & { tmid?: string | null };

type Rules = {
  /** In seconds; without one each message stands alone. */
  groupingPeriod?: number;
  broadcast?: boolean;
};

/** In the device's time zone. Long lists ask for each of their rows. */
export const isSameDay = (one: Date, other: Date) =>
  one.getDate() === other.getDate() &&
  one.getMonth() === other.getMonth() &&
  one.getFullYear() === other.getFullYear();

/** Whether a message shows who wrote it, and does not just go on from the one above. */
export function startsGroup(
  message: Grouped,
  previous: Grouped | undefined,
  { groupingPeriod, broadcast }: Rules,
): boolean {
  if (!previous || broadcast || !groupingPeriod) return true;
  if (message.status === MessageStatus.ERROR || previous.status === MessageStatus.ERROR) return true;
  if (message.groupable === false || previous.groupable === false) return true;
  if (!message.ts || !previous.ts || !message.u || message.u._id !== previous.u?._id) return true;
  if ((message.tmid ?? undefined) !== (previous.tmid ?? undefined)) return true;
  const gap = message.ts.getTime() - previous.ts.getTime();
  return gap >= groupingPeriod * 1000 || !isSameDay(message.ts, previous.ts);
}

/** Whether a reply in a room says which thread it belongs to: the row above doesn't tell it already. */
export const opensThread = ({ tmid }: Grouped, previous: Grouped | undefined) =>
  Boolean(tmid && previous && previous.tmid !== tmid && previous.id !== tmid);
