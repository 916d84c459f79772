/** Dates travel as {"$date": milliseconds} over a socket and inside method calls sent over REST. */
export function stringify(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key, converted) {
    const original = this[key];
    return original instanceof Date ? { $date: original.getTime() } : converted;
  });
}

export function parse(text: string): unknown {
  return JSON.parse(text, (_key, value) => {
    const isDate = value !== null && typeof value === 'object' && typeof value.$date === 'number';
    return isDate && Object.keys(value).length === 1 ? new Date(value.$date) : value;
  });
}
