import * as mockClock from '../clock';

// What a device has of its own. Each loads the app's modules anew, and with them these. To be imported before them.

/** RSA keys take far longer to make than all else: each sequence is given the same ones. */
const mockKeys = { made: [] as CryptoKeyPair[], given: 0 };
const mockErrors = new Set<string>();

type MockCall = (...values: unknown[]) => Promise<unknown>;

jest.mock('@/platform/sqlite/driver', () => {
  const { sqliteDriver } = jest.requireActual('@/platform/sqlite/driver');
  const slow =
    (ask: MockCall): MockCall =>
    (...values) =>
      mockClock.counted(() => ask(...values));
  const open = async (...values: unknown[]) => {
    const { run, batch } = await mockClock.counted(() => sqliteDriver.open(...values));
    return { run: slow(run), batch: slow(batch) };
  };
  return { sqliteDriver: { ...sqliteDriver, open } };
});

jest.mock('@/platform/secretStore', () => {
  const kept = new Map<string, string>();
  // A page that has ended writes nothing more.
  const write = async (job: () => unknown) => void (mockClock.currentLife()?.isOver || job());
  const secretStore = {
    get: async (key: string) => kept.get(key) ?? null,
    set: (key: string, value: string) => write(() => kept.set(key, value)),
    remove: (key: string) => write(() => kept.delete(key)),
  };
  return { secretStore, kept };
});

jest.mock('@/platform/subtle', () => {
  const { subtle } = globalThis.crypto;
  const call = (name: string, ...values: unknown[]) =>
    mockClock.counted(() => {
      const given = name === 'generateKey' && mockKeys.made[mockKeys.given++];
      return (
        given || (subtle as never as Record<string, (...values: unknown[]) => unknown>)[name]!(...values)
      );
    });
  const names = ['generateKey', 'exportKey', 'importKey', 'encrypt', 'decrypt', 'deriveBits'];
  const all = Object.fromEntries(
    names.map((name) => [name, (...values: unknown[]) => call(name, ...values)]),
  );
  return { getSubtle: () => all };
});

jest.mock('@/platform/onePage', () => {
  const locks = new Map<string, Promise<unknown>>();
  const runInOnePage = (name: string, job: (report: () => void) => Promise<unknown>) => {
    const run = (locks.get(name) ?? Promise.resolve()).then(() => job(() => {}));
    locks.set(
      name,
      run.catch(() => {}),
    );
    return run;
  };
  return { beginApp() {}, runInOnePage, locks };
});

jest.mock('@/platform/files', () => require('@/sync/testFiles'));
jest.mock('@/platform/mediaCache', () => ({ mediaCache: { clear: async () => {} } }));
jest.mock('@/lib/alert', () => ({ showErrorAlert() {}, showConfirmationAlert() {} }));
jest.mock('@/lib/showFailure', () => ({ showFailure() {} }));
jest.mock('@/lib/log', () => ({
  ...jest.requireActual('@/lib/log'),
  logError: (error: unknown) => void mockErrors.add(String(error).split('\n')[0]!),
}));

export type App = typeof import('./app');

/** The app's modules, as one device has them. */
export function loadApp(): App {
  let app!: App;
  jest.isolateModules(() => void (app = require('./app')));
  return app;
}

const RSA = {
  name: 'RSA-OAEP',
  hash: 'SHA-256',
  modulusLength: 2048,
  publicExponent: new Uint8Array([1, 0, 1]),
};

export async function makeKeys(count: number) {
  const make = () => globalThis.crypto.subtle.generateKey(RSA, true, ['encrypt', 'decrypt']);
  mockKeys.made = await Promise.all(Array.from({ length: count }, make));
}

export function resetDevices() {
  mockKeys.given = 0;
  mockErrors.clear();
}

/** What the app has reported, on all devices together. */
export const reported = () => [...mockErrors];
