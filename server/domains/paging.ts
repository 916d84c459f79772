/** The part of a list that the query's `offset` and `count` ask for; a count of 0 asks for everything. */
export function page<T>(items: T[], query: URLSearchParams) {
  const offset = whole(query.get('offset'), 0);
  const asked = whole(query.get('count'), 50);
  const part = items.slice(offset, asked === 0 ? undefined : offset + asked);
  return { part, count: part.length, offset, total: items.length };
}

function whole(text: string | null, otherwise: number): number {
  const value = Number(text ?? otherwise);
  return Number.isInteger(value) && value >= 0 ? value : otherwise;
}
