/** @jest-environment node */
import { browser, emptyBrowser } from '../browser';
import { explore, type Model, type Step } from '../chance';
import { pass, resetClock } from '../clock';

import { calmDown, check } from './outcome';
import { releaseSlots, takeSlot } from './Page';
import { generate, isHarmless, take } from './steps';
import { URLS, World } from './World';

// 24 × 3,600,000 ms is one day; Jest's default of five seconds would end a long exploration.
jest.setTimeout(24 * 3_600_000);

/** Nothing is stored, and "me" is logged in on both servers. */
async function begin({ servers }: World) {
  const { app } = await takeSlot(URLS);
  for (const { sessions, url } of servers) {
    const database = app.getDatabase(url);
    // `local_storage` isn't among the schema's tables, so it is added by hand; otherwise its
    // values would outlive a run.
    const tables = [...Object.keys(database.schema.tables), 'local_storage'];
    const sqls = tables.map((table) => [`delete from "${table}"`, []]);
    await database.write(() => database.adapter.unsafeExecute({ sqls } as never));
    const token = `first on ${url}`;
    sessions.add(token);
    await app.storeSession(url, { id: 'me', username: 'me', name: 'me', roles: [], token } as never);
  }
  releaseSlots();
}

/** What there is to see of each page, and what has arrived. */
async function describeWorld({ pages, servers }: World) {
  const lines = pages.map(async (page, index) => {
    if (!page.isIn) return `page ${index} is ${page.slot ? 'logged out' : 'closed'}`;
    const texts = (await page.findTexts()).map(({ msg, status }) => `${msg} ${status}`);
    const files = (await page.findUploads()).map(({ name, error }) => `${name} ${error}`);
    return [`page ${index}`, page.server.url, ...texts, ...files].join('; ');
  });
  const arrived = servers.map(({ arrivals, url }) => [url, ...arrivals.map(({ msg }) => msg)].join(' '));
  return [...(await Promise.all(lines)), ...arrived].join('\n  ');
}

const model: Model<{ steps: Step[] }> = {
  usual: {},
  generate,
  async run({ steps }, tell) {
    await resetClock();
    emptyBrowser();
    const world = new World();
    try {
      await begin(world);
      await world.pages[0]!.open();
      // `take` skips a deed while its page isn't logged in, so the first steps wait for the page
      // to start.
      await pass(200);
      for (const step of steps) {
        // Told before the step, so the last lines before a failure name its cause. Without `tell`,
        // `?.` skips the argument too, and no database is read.
        tell?.(`  ${await describeWorld(world)}\n${step.join(' ')}`);
        await take(world, step);
      }
      const page = await calmDown(world);
      tell?.(`  ${await describeWorld(world)}\n${[...browser.errors].join('\n')}`);
      // The `await` matters: without it, `finally` would close the pages and reset the clock while
      // `check` is still reading them.
      return await check(world, page, isHarmless(steps));
    } finally {
      for (const page of world.pages) page.close();
      await resetClock();
      releaseSlots();
    }
  },
};

test('whatever is sent arrives once, or stands there as failed', async () => {
  // Comparing with an empty list lets Jest print whatever was found.
  expect(await explore(model)).toEqual([]);
});
