import { coerce, gt, gte, lt, lte } from 'semver';

export const methods = {
  lowerThan: lt,
  lowerThanOrEqualTo: lte,
  greaterThan: gt,
  greaterThanOrEqualTo: gte,
};

type Comparator = (typeof methods)[keyof typeof methods];

/** A server whose version is unknown passes no test, whichever way it asks. */
export const compareServerVersion = (
  version: string | null | undefined,
  target: string,
  compare: Comparator,
): boolean => {
  const plain = coerce(version);
  return plain !== null && compare(plain, target);
};
