import * as mockClock from '../clock';

// What is around the app. To be imported before any of it.

/** How many of the next writes the device has no room for. */
export const mockDisk = { failures: 0 };
const mockErrors = new Set<string>();
/** What the device keeps beside the database. */
const mockKept = new Map<string, string>();

// The screen draws when it would, and nobody waits for it.
(globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = false;

type MockCall = (...values: unknown[]) => Promise<unknown>;

jest.mock('@/platform/sqlite/driver', () => {
  const { sqliteDriver } = jest.requireActual('@/platform/sqlite/driver');
  const slow =
    (ask: MockCall): MockCall =>
    (...values) =>
      mockClock.counted(() => ask(...values));
  const open = async (...values: unknown[]) => {
    const { run, batch } = await mockClock.counted(() => sqliteDriver.open(...values));
    const store = async (...all: unknown[]) => {
      if (mockDisk.failures > 0 && mockDisk.failures--) throw new Error('disk full');
      return batch(...all);
    };
    return { run: slow(run), batch: slow(store) };
  };
  return { sqliteDriver: { ...sqliteDriver, open } };
});

jest.mock('@/platform/secretStore', () => ({
  secretStore: {
    get: async (key: string) => mockKept.get(key) ?? null,
    set: async (key: string, value: string) => void mockKept.set(key, value),
    remove: async (key: string) => void mockKept.delete(key),
  },
}));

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

jest.mock('@/lib/alert', () => ({ showErrorAlert() {}, showConfirmationAlert() {} }));
jest.mock('@/lib/log', () => ({
  ...jest.requireActual('@/lib/log'),
  logError: (error: unknown) => void mockErrors.add(String(error).split('\n')[0]!),
}));

export function resetAround() {
  mockDisk.failures = 0;
  mockErrors.clear();
  mockKept.clear();
}

/** What the app has reported. */
export const reported = () => [...mockErrors];
