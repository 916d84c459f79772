/** Text of a record as server methods take it: dates travel as {"$date": milliseconds}. */
export function stringify(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key, converted) {
    // A date has already become a text when it gets here.
    const original = this[key];
    return original instanceof Date ? { $date: original.getTime() } : converted;
  });
}

/** What the server sends over the socket or answers a method with: its dates become dates. */
export function parse(text: string): unknown {
  return JSON.parse(text, (_key, value) =>
    typeof value?.$date === 'number' ? new Date(value.$date) : value,
  );
}
