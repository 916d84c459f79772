/** A trial shows within seconds that everything can still be measured; its figures mean nothing. */
export const isTrial = process.argv.includes('--trial');

/** How much of something is measured. */
export const amount = (full: number, inTrial: number): number => (isTrial ? inTrial : full);

/** A time as a multiple of another one taken in the same run, so that the machine does not matter; or a count. */
export type Measurement = { name: string; ratio: number; limit: number };

export const median = (values: number[]): number => {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)]!;
};
