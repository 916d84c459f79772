import type { Browser, BrowserContext, Page, Route } from '@playwright/test';

import { buildWeb, WEB_BUILD } from '../scripts/buildWeb';
import { type RunningServer, startServer } from '../server';

import { act, launchBrowser, PHONE, signIn } from './browser';
import { amount, median, type Measurement } from './measurement';

const FEW = 20;
const MANY = amount(2000, 100);
const RELOADS = amount(9, 1);
const KEYS = amount(60, 5);
/** Slow enough for what is noted in each pause. */
const KEY_DELAY = 250;
const SCREENS_SCROLLED = amount(60, 2);
/** After a message has arrived, what it brings about beside its text. */
const SETTLING = 500;
/** Where nothing was read for so long, what was begun before is over. */
const QUIET = 3000;

const ROW = '[data-testid^="rooms-list-view-item-"]';

/** Notes when the first row stands in the page, counted from the start of its loading. */
const NOTE_FIRST_ROW = `requestAnimationFrame(function look() {
  if (document.querySelector('${ROW}')) window.firstRowAt = performance.now();
  else requestAnimationFrame(look);
})`;

/**
 * Counts the rows that React draws. It tells this to whoever stands in the place of its developer tools; a row drawn anew has
 * new props.
 */
const COUNT_DRAWINGS = `
  const seen = new WeakMap();
  window.drawnRows = [];
  const visit = (fiber) => {
    for (; fiber; fiber = fiber.sibling) {
      const props = fiber.memoizedProps;
      const id = typeof fiber.type === 'string' && props['data-testid'];
      if (id && id.startsWith('rooms-list-view-item-')) {
        if (seen.get(fiber.stateNode) !== props) window.drawnRows.push(id);
        seen.set(fiber.stateNode, props);
      } else visit(fiber.child);
    }
  };
  window.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    inject: () => 1,
    onCommitFiberRoot: (_, root) => visit(root.current.child),
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
  };
`;

/** Counts the rows that the page is given by its database. */
const COUNT_ROWS = `
  window.readRows = 0;
  window.Worker = class extends Worker {
    constructor(...file) {
      super(...file);
      this.addEventListener('message', ({ data }) => {
        if (Array.isArray(data.value)) window.readRows += data.value.length;
      });
    }
  };
`;

type Reply = { update: { _id: string; rid?: string }[] };

/** Lets the server tell of the first rooms only. */
async function keepFirst(context: BrowserContext, count: number) {
  const cut = async (route: Route) => {
    const response = await route.fetch();
    const reply: Reply = await response.json();
    await route.fulfill({ response, json: { ...reply, update: reply.update.slice(0, count) } });
  };
  await context.route('**/api/v1/subscriptions.get*', cut);
}

async function openRooms(browser: Browser, { url }: RunningServer, count: number): Promise<Page> {
  const context = await browser.newContext(PHONE);
  await context.addInitScript(NOTE_FIRST_ROW);
  await keepFirst(context, count);
  return signIn(context, url);
}

async function timeReload(page: Page): Promise<number> {
  await page.reload();
  const firstRowAt = await page.waitForFunction('window.firstRowAt');
  const time = Number(await firstRowAt.jsonValue());
  await page.waitForLoadState('networkidle');
  return time;
}

async function writeToRoom(url: string, msg: string) {
  const { room } = await act<{ room: { _id: string } }>(url, 'second', 'GET rooms.info', {
    roomName: 'group-1',
  });
  await act(url, 'second', 'POST chat.sendMessage', { message: { rid: room._id, msg } });
}

async function measureReloads(few: Page, many: Page): Promise<Measurement> {
  const times = { few: [] as number[], many: [] as number[] };
  for (let run = 0; run < RELOADS; run++) {
    times.few.push(await timeReload(few));
    times.many.push(await timeReload(many));
  }
  return {
    name: `first rows after a reload with ${MANY} rooms / with ${FEW}`,
    ratio: median(times.many) / median(times.few),
    limit: 1.5,
  };
}

async function measureScrolling(page: Page): Promise<Measurement> {
  let most = 0;
  await page.getByText('项目组').click();
  await page.locator(ROW).last().hover();
  for (let screen = 0; screen < SCREENS_SCROLLED; screen++) {
    await page.mouse.wheel(0, 800);
    most = Math.max(most, await page.locator(ROW).count());
  }
  return { name: `rows mounted at most while scrolling through ${MANY} rooms`, ratio: most, limit: 59 };
}

/** The second message to a room leaves it where the first one took it: on top. */
async function measureChange(page: Page, { url }: RunningServer): Promise<Measurement> {
  await page.addInitScript(COUNT_DRAWINGS);
  await page.reload();
  await page.getByText('项目组').click();
  const write = async (msg: string) => {
    await writeToRoom(url, msg);
    await page.locator(ROW, { hasText: msg }).waitFor();
    await page.waitForTimeout(SETTLING);
  };
  await write('早上好');
  await page.evaluate('window.drawnRows = []');
  await write('今天谁值班？');
  const drawn = await page.evaluate<string[]>('[...new Set(window.drawnRows)]');
  return { name: 'rows drawn for a change to one room', ratio: drawn.length, limit: 1 };
}

async function measureTyping(page: Page): Promise<Measurement> {
  await page.addInitScript(COUNT_ROWS);
  await timeReload(page);
  await page.getByText('项目组').click();
  await page.locator(ROW).filter({ visible: true }).first().click();
  const input = page.getByTestId('messagebox-input');
  await input.click();
  // On a busy machine the start and the room still read much of their own.
  const countRows = () => page.evaluate<number>('window.readRows');
  let before: number;
  do {
    before = await countRows();
    await page.waitForTimeout(QUIET);
  } while (before !== (await countRows()));
  await page.evaluate('window.readRows = 0');
  await input.pressSequentially('字'.repeat(KEYS), { delay: KEY_DELAY });
  await page.waitForTimeout(SETTLING);
  const rows = await countRows();
  return { name: `rows read for each key typed, with ${MANY} rooms`, ratio: rows / KEYS, limit: 3 };
}

/** The rooms list in a browser, as someone in many rooms meets it. */
export async function measureRoomsList(): Promise<Measurement[]> {
  await buildWeb();
  const server = await startServer({ seed: 'large', control: true, app: WEB_BUILD });
  const browser = await launchBrowser();
  try {
    const few = await openRooms(browser, server, FEW);
    const many = await openRooms(browser, server, MANY);
    // The app asks again for what changed last: that has to be one room, not all that the server has just made.
    await writeToRoom(server.url, '大家好');
    for (const page of [few, many]) await timeReload(page);
    return [
      await measureReloads(few, many),
      await measureScrolling(many),
      await measureChange(many, server),
      await measureTyping(many),
    ];
  } finally {
    await browser.close();
    await server.stop();
  }
}
