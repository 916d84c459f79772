const UNIT = 1024;

/** How much a download takes, as short as a thumbnail has room for. */
export function shortSize(bytes: number): string {
  const kilobytes = bytes / UNIT;
  if (kilobytes < UNIT) return `${Math.floor(kilobytes)}K`;
  return `${Math.floor((kilobytes / UNIT) * 100) / 100}M`;
}
