import type { ServerContext } from './context';

/** A date over the socket, an ISO 8601 text over REST. */
export type Time = Date | string | number;

/** Changes of one moment may become visible on the server one after the other. */
export const OVERLAP = 1000;
/** Whatever was changed longer before an answer stands in it. */
export const SETTLED_AFTER = 60_000;

/** Servers tell their time by the second. */
const GRAIN = 2000;

type Dated = { _id: string; _updatedAt?: unknown; _deletedAt?: unknown };

/** Milliseconds; 0 without a date. */
export const timeOf = ({ _updatedAt, _deletedAt }: Dated) =>
  new Date((_updatedAt ?? _deletedAt ?? 0) as Time).getTime() || 0;

/**
 * From when on to ask for changes next time, by what the server has just answered. What bears a date still to come, as when
 * its clock ran ahead for a while, must not hide what happens until then. It is never earlier than `previous`.
 */
export function nextSyncTime(
  { client }: ServerContext,
  answered: Dated[],
  previous?: Date | null,
): Date | undefined {
  const newest = answered.reduce((latest, each) => Math.max(latest, timeOf(each)), 0);
  const settled = Math.min(newest - OVERLAP, client.serverTime() - SETTLED_AFTER);
  const next = Math.max(settled, previous?.getTime() ?? 0);
  return next > 0 ? new Date(next) : undefined;
}

/** A stored time that is still to come was taken from such a date: since when to ask is not known then. */
export const unlessToCome = ({ client }: ServerContext, time: Date | null | undefined) =>
  time && time.getTime() <= client.serverTime() + GRAIN ? time : undefined;
