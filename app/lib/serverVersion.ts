// One by one: the whole package would take its share of the first download.
import coerce from 'semver/functions/coerce';
import gt from 'semver/functions/gt';
import gte from 'semver/functions/gte';
import lt from 'semver/functions/lt';
import lte from 'semver/functions/lte';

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
