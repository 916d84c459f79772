/*
 * Asks two opposite comparators about one version, so that an unreadable version shows as false
 * from both.
 */
import { compareServerVersion, methods } from './serverVersion';

test.each([
  ['3.4.0', true, false],
  ['3.4.0-rc.1', true, false],
  ['3.3', false, true],
  ['', false, false],
  [null, false, false],
])('version %p against 3.4.0', (version, atLeast, lower) => {
  // Coercion drops "-rc.1", so the candidate counts as 3.4.0 itself.
  expect(compareServerVersion(version, '3.4.0', methods.greaterThanOrEqualTo)).toBe(atLeast);
  expect(compareServerVersion(version, '3.4.0', methods.lowerThan)).toBe(lower);
});
