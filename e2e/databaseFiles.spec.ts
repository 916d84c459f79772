/*
 * Tests the app's SQLite driver in bare pages, without the app around it. `serveEngine` bundles
 * the worker and its client in memory and must run before a page is opened; `openFile` then loads
 * the page and leaves a connection on its window, which `run` and `batch` use. Pages of one
 * context share the browser's private file storage, so they compete for the same `file.db`. The
 * tests crash a page, hold or close its files, damage them or start several pages at once, then
 * count rows to see what survived.
 */
import path from 'node:path';

import type { BrowserContext, Page } from '@playwright/test';
import { build } from 'esbuild';

import type { SqliteConnection, SqliteDriver, SqliteStatement } from '../app/platform/sqlite/driver.types';
import { expect, test } from './fixtures';
import { LOSING_FILES } from './losingFiles';

type Window = { driver: SqliteDriver; file: SqliteConnection };

/** A page that has nothing but the database engine. */
const PAGE = `<!doctype html><script type="module">
  import { createWorkerDriver } from '/engine/workerClient.js';
  window.driver = createWorkerDriver(() => {
    const worker = new Worker('/engine/worker.js', { type: 'module' });
    return {
      post: (request) => worker.postMessage(request),
      end: () => worker.terminate(),
      listen: (onAnswer) => (worker.onmessage = ({ data }) => onAnswer(data)),
    };
  });
</script>`;

/** What a worker finds otherwise in Safari: another name for "taken", and before version 26 no `createWritable`. */
const AS_IN_SAFARI = `
  const { prototype } = FileSystemFileHandle;
  const open = prototype.createSyncAccessHandle;
  prototype.createSyncAccessHandle = function () {
    return open.call(this).catch((error) => {
      throw error.name === 'NoModificationAllowedError' ? new DOMException('', 'InvalidStateError') : error;
    });
  };
  delete prototype.createWritable;
`;

/**
 * `differences` is code put at the top of the bundles. The check for a document lets it act in the
 * worker alone, so the page keeps the browser's own behaviour.
 */
async function serveEngine(context: BrowserContext, differences = '') {
  const { outputFiles } = await build({
    entryPoints: ['browser/worker.ts', 'workerClient.ts'].map((name) =>
      path.resolve(__dirname, '../app/platform/sqlite', name),
    ),
    bundle: true,
    banner: { js: `if (!self.document) {${differences}}` },
    write: false,
    format: 'esm',
    outdir: '/engine',
    publicPath: '/engine',
    assetNames: '[name]',
    loader: { '.wasm': 'file' },
    logLevel: 'error',
  });
  await context.route('**/engine/*', (route) => {
    const name = path.basename(new URL(route.request().url()).pathname);
    // Compares base names because esbuild keeps the `browser` folder in its output, while the page
    // asks for `/engine/worker.js`. A name that matches no output, such as `page` or `other`, gets
    // the bare page.
    const file = outputFiles.find((output) => path.basename(output.path) === name);
    if (!file) return route.fulfill({ contentType: 'text/html', body: PAGE });
    const contentType = name.endsWith('.wasm') ? 'application/wasm' : 'text/javascript';
    return route.fulfill({ contentType, body: Buffer.from(file.contents) });
  });
}

const run = (page: Page, sql: string) =>
  page.evaluate((asked) => (window as unknown as Window).file.run(asked), sql);
const batch = (page: Page, statements: SqliteStatement[]) =>
  page.evaluate((asked) => (window as unknown as Window).file.batch(asked), statements);

/**
 * The connection cannot be handed over to the test, so it stays on the page's window, where `run`
 * and `batch` find it until the page is left.
 */
const open = (page: Page, name: string) =>
  page.evaluate(async (asked) => {
    const here = window as unknown as Window;
    here.file = await here.driver.open(asked);
  }, name);

async function openFile(page: Page) {
  // Navigation waits for the load event, by which time the module script has set `driver`. On a
  // page already in use, it also drops the old connection.
  await page.goto('/engine/page');
  await open(page, 'file.db');
  return page;
}

test('pages share a file, and survive one that is cut off while it writes', async ({ context, page }) => {
  await serveEngine(context);
  await openFile(page);
  await run(page, 'create table notes (id primary key, text)');
  const notes = Array.from({ length: 2000 }, (_, id) => [id, `old ${'x'.repeat(300)}`]);
  await batch(page, [['insert into notes values (?, ?)', notes]]);

  const doomed = await openFile(await context.newPage());
  // The update below turns `old…` into `newold…`, which this pattern no longer matches. A count of
  // 2000 thus means that no changed row is visible.
  const OLD = `select count(*) as count from notes where text like 'old%'`;
  expect(await run(doomed, OLD)).toEqual([{ count: 2000 }]);

  // With so little memory the changes reach the file before they are complete.
  await run(doomed, 'pragma cache_size = 10');
  // The transaction is never committed, so what it has written by the time of the crash must be
  // undone by whoever reads next.
  await run(doomed, 'begin immediate');
  await run(doomed, `update notes set text = 'new' || text`);
  const debugging = await context.newCDPSession(doomed);
  // Listening starts before the crash is caused, or the event could be missed. The command itself
  // may fail along with the page, which is why its rejection is swallowed.
  const crash = doomed.waitForEvent('crash');
  debugging.send('Page.crash').catch(() => {});
  await crash;

  expect(await run(page, OLD)).toEqual([{ count: 2000 }]);
  expect(await run(page, 'pragma integrity_check')).toEqual([{ integrity_check: 'ok' }]);
  await run(page, `insert into notes values ('last', 'old')`);
  // Loading the page again makes it read from the file with a new connection: 2000 old notes and
  // the one just added.
  await openFile(page);
  expect(await run(page, OLD)).toEqual([{ count: 2001 }]);
});

for (const [browser, differences] of [['Chromium'], ['Safari', AS_IN_SAFARI]])
  test(`a file that a left page has not given back yet is waited for in ${browser}`, async ({
    context,
    page,
  }) => {
    await serveEngine(context, differences);
    await openFile(page);
    await run(page, 'create table notes (id primary key)');
    // The same bare page under another name: the file is let go, but the page stays on the origin
    // whose storage it needs below.
    await page.goto('/engine/other');
    // Its engine has started by then, which may take longer than the file is held.
    const next = await context.newPage();
    await next.goto('/engine/page');
    await open(next, 'other.db');
    await page.evaluate(async () => {
      // Its source text is run in a worker, as synchronous access handles exist only there. `held`
      // is posted once the handle is taken, so the next page surely meets a file in use, which is
      // freed after 1500 ms.
      const hold = async () => {
        const folder = await navigator.storage.getDirectory();
        const file = await folder.getFileHandle('file.db');
        const handle = await Reflect.get(file, 'createSyncAccessHandle').call(file);
        postMessage('held');
        setTimeout(() => handle.close(), 1500);
      };
      const worker = new Worker(URL.createObjectURL(new Blob([`(${hold})()`])));
      await new Promise((resolve) => (worker.onmessage = resolve));
    });

    await open(next, 'file.db');
    // Zero rows, rather than an error about a missing table, show that the waiting ended with the
    // old file and not with an empty new one.
    expect(await run(next, 'select count(*) as count from notes')).toEqual([{ count: 0 }]);
  });

test('files that are closed under a page are opened again, and what was being stored is stored once', async ({
  context,
  page,
}) => {
  await serveEngine(context, LOSING_FILES);
  await openFile(page);
  await run(page, 'create table notes (id primary key, times, text)');
  const notes = Array.from({ length: 500 }, (_, id) => [id, 0, 'x'.repeat(300)]);
  await batch(page, [['insert into notes values (?, ?, ?)', notes]]);
  const other = await openFile(await context.newPage());
  const COUNT = 'select sum(times) as times from notes';

  // The first ones go into the journal, the later ones into the file itself.
  for (const [index, writesLeft] of [0, 1, 30, 150].entries()) {
    // Set again in each round, because the previous worker was replaced and its setting went with
    // it.
    await run(page, 'pragma cache_size = 10');
    const [losing] = page.workers();
    await losing!.evaluate((left) => Object.assign(self, { writesLeft: left }), writesLeft);
    // Not awaited yet, so that the other page reads while the change is under way. It may see the
    // sum before or after, for example 500 or 1000 in the second round, but nothing between.
    const changing = batch(page, [['update notes set times = times + 1', [[]]]]);
    const stored = { times: 500 * (index + 1) };
    expect([[{ times: 500 * index }], [stored]]).toContainEqual(await run(other, COUNT));
    expect(await changing).toBe(true);
    expect(page.workers()).not.toContain(losing);
    // Each complete update adds 500. A change stored twice after the reopening would give 1000 in
    // the first round, a lost one 0.
    expect(await run(page, COUNT)).toEqual([stored]);
    expect(await run(other, COUNT)).toEqual([stored]);
  }

  // Both at once, of which only the second has the file open.
  for (const each of [page, other]) await each.workers()[0]!.evaluate(() => Reflect.get(self, 'loseFiles')());
  const counted = [{ times: 500 * 4 }];
  expect(await Promise.all([run(page, COUNT), run(other, COUNT)])).toEqual([counted, counted]);
  expect(await run(page, 'pragma integrity_check')).toEqual([{ integrity_check: 'ok' }]);
});

/** What a failing device makes of one page in two. */
const damage = () =>
  navigator.storage.getDirectory().then(async (folder) => {
    const file = await folder.getFileHandle('file.db');
    const { size } = await file.getFile();
    const writable = await file.createWritable({ keepExistingData: true });
    // Starts at 4096 and moves on by 8192, so the first block stays whole and every second one is
    // overwritten: 4096, 12288 and so on. The file keeps its header and still looks like a
    // database.
    for (let position = 4096; position < size; position += 8192)
      await writable.write({ type: 'write', position, data: new Uint8Array(4096).fill(90) });
    await writable.close();
  });

test('a damaged file gives way to a new one, for all pages the same', async ({ context, page }) => {
  await serveEngine(context, AS_IN_SAFARI);
  await openFile(page);
  await run(page, 'create table notes (id primary key, text)');
  await page.goto('/engine/other');
  // Runs in the page, where `createWritable` still exists; the Safari differences remove it only
  // in the worker.
  await page.evaluate(damage);

  const pages = [page, await context.newPage(), await context.newPage()];
  await Promise.all(pages.map(openFile));
  // Creating the table works only if the damaged one is gone. The count of three then shows that
  // the pages did not each end up with a new file of their own.
  await run(pages[0]!, 'create table notes (id primary key)');
  for (const each of pages) await run(each, `insert into notes values (random())`);
  expect(await run(page, 'select count(*) as count from notes')).toEqual([{ count: 3 }]);
});

test('pages that start together keep none of them out', async ({ context, page }) => {
  await serveEngine(context);
  const pages = [page, await context.newPage(), await context.newPage()];
  // Each round reloads the three pages at the same time, so they leave the file and ask for it
  // together. One that fails to open it rejects the whole round.
  for (let round = 0; round < 5; round++) await Promise.all(pages.map(openFile));
});
