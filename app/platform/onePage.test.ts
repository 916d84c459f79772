/** @jest-environment node */
// Both pages have the same files.
const mockDriver = jest.requireActual('@/platform/sqlite/driver');
jest.mock('@/platform/sqlite/driver', () => mockDriver);

/** As each script runtime of the app on a phone loads it. */
function openPage({ isApp }: { isApp: boolean }): typeof import('./onePage') {
  let page!: typeof import('./onePage');
  // A module registry of its own gives each page its own state, while the mocked driver is the
  // same object for all.
  jest.isolateModules(() => (page = jest.requireActual('./onePage')));
  if (isApp) page.beginApp();
  return page;
}

const forEver = () => new Promise<never>(() => {});
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Leaves a job running whose page has no working timers any more: it was killed, or the user has left it. */
async function leave(page: typeof import('./onePage'), name: string) {
  // The first interval set while the job starts never fires. The real function is back once the
  // job has begun.
  const timer = jest.spyOn(globalThis, 'setInterval').mockReturnValueOnce(0 as never);
  const goesOn = await new Promise<() => void>((resolve) => {
    void page.runInOnePage(name, (report) => {
      // The caller gets the job's `report`, to speak for the page later; the job itself never
      // ends.
      resolve(report);
      return forEver();
    });
  });
  timer.mockRestore();
  return goesOn;
}

afterEach(() => jest.restoreAllMocks());

const goForward = (ms: number) => {
  // Once mocked, the clock stands still between calls, and each call adds to the last value:
  // 100,000 and then 50,000 make 150,000.
  const now = Date.now();
  jest.spyOn(Date, 'now').mockReturnValue(now + ms);
};

test('a job waits for that of the other page, and for no other', async () => {
  const [app, window] = [openPage({ isApp: true }), openPage({ isApp: false })];
  const steps: string[] = [];
  const first = window.runInOnePage('a', async () => {
    await pause(300);
    steps.push('window');
    // A job that fails must free the name as well, or `second` would never run.
    throw new Error('refused');
  });
  await app.runInOnePage('b', async () => void steps.push('another'));
  const second = app.runInOnePage('a', async () => void steps.push('app'));
  await expect(first).rejects.toThrow('refused');
  await second;
  expect(steps).toEqual(['another', 'window', 'app']);
});

test('a page that is silent for long is waited for no more, one that reports is', async () => {
  const [app, window] = [openPage({ isApp: true }), openPage({ isApp: false })];
  await leave(window, 'killed');
  const goesOn = await leave(window, 'in the background');
  const ended: string[] = [];
  const waiting = ['killed', 'in the background'].map((name) =>
    app.runInOnePage(name, async () => void ended.push(name)),
  );
  await pause(1200);
  expect(ended).toEqual([]);
  goForward(100_000);
  // Only this job reports, at 100,000. After 50,000 more it has been silent for that long, but
  // `killed` for 150,000, so just `killed` is given up.
  goesOn();
  goForward(50_000);
  await pause(1500);
  expect(ended).toEqual(['killed']);
  goForward(100_000);
  await Promise.all(waiting);
});

test('the app waits for nothing of its own last run, but still for the share window', async () => {
  await leave(openPage({ isApp: true }), 'upload');
  await leave(openPage({ isApp: false }), 'shared');
  // Opening the app's page anew calls `beginApp`, after which `upload` is free without any step of
  // the clock.
  const app = openPage({ isApp: true });
  expect(await app.runInOnePage('upload', async () => 'free')).toBe('free');
  const waiting = app.runInOnePage('shared', async () => 'free');
  // `pause` resolves to undefined, so that answer means the job was still waiting after 1200 ms.
  expect(await Promise.race([waiting, pause(1200)])).toBeUndefined();
  goForward(150_000);
  await waiting;
});
