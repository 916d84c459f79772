/*
 * Checks length and alphabet, with Node's random source in place of the native module.
 */
import { randomString } from './randomString';

jest.mock('expo-crypto', () => ({
  getRandomValues: (bytes: Uint8Array<ArrayBuffer>) => crypto.getRandomValues(bytes),
}));

it('answers texts of the asked length that use every letter and digit, and nothing else', () => {
  expect(randomString(0)).toBe('');
  expect(randomString(17)).toMatch(/^[A-Za-z0-9]{17}$/);
  // Each character is expected about 323 times, so none is missing by chance.
  const long = randomString(20_000);
  expect(long).toMatch(/^[A-Za-z0-9]{20000}$/);
  expect(new Set(long).size).toBe(62);
});
