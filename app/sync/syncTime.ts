/** A date over the socket, an ISO 8601 text over REST. */
export type Time = Date | string | number;

/** Changes of one moment may become visible on the server one after the other. */
const OVERLAP = 1000;

type Dated = { _id: string; _updatedAt?: unknown; _deletedAt?: unknown };

/** Milliseconds; 0 without a date. */
export const timeOf = ({ _updatedAt, _deletedAt }: Dated) =>
  new Date((_updatedAt ?? _deletedAt ?? 0) as Time).getTime() || 0;

/**
 * From when on to ask for changes next time, by what the server answered this time. The device's clock has no say in it:
 * one that runs ahead would skip what happens meanwhile.
 */
export function nextSyncTime(answered: Dated[], previous?: Date | null): Date | undefined {
  const newest = answered.reduce((latest, each) => Math.max(latest, timeOf(each)), 0);
  const next = Math.max(newest - OVERLAP, previous?.getTime() ?? 0);
  return next > 0 ? new Date(next) : undefined;
}
