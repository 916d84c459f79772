/*
 * Measures one conversation in a real browser against a server started for it: how long it takes
 * to open with few or many stored messages, how many rows are mounted while scrolling, and how
 * quickly sent and arriving messages show. Scripts run inside the page take the times and leave
 * them on `window`, where the functions here reset and read them. Two pages are signed in once and
 * then shared, so the measurements depend on the order in which `measureRoom` runs them.
 */
import type { Browser, BrowserContext, Page } from '@playwright/test';

import { buildWeb, WEB_BUILD } from '../scripts/buildWeb';
import { type RunningServer, startServer } from '../server';

import { act, control, launchBrowser, PHONE, signIn } from './browser';
import { amount, median, type Measurement } from './measurement';

const FEW = 50;
const MANY = amount(50_000, 200);
const OPENINGS = amount(11, 1);
const SCROLLED = amount(5000, 100);
const BURST = { count: amount(1000, 40), over: amount(5000, 500) };
/** The longest wait of a single burst is half chance. */
const BURSTS = amount(5, 1);
const SENT = amount(25, 1);
/** Scrolling that shows nothing new for so many milliseconds is stuck. */
const PATIENCE = 15_000;
/** As long as it takes to type a word or two. */
const TYPING = 700;
/** The other one of the conversation that everything is measured in. */
const PARTNER = { username: 'second', name: '周可' };

const MESSAGE = '[data-testid="room-view-messages"] [data-testid^="message-"]';
const LAST_WORDS = '最后一句';

/** Notes how long it takes from a press until the text that was waited for stands in the page. */
const TIME_PRESSES = `
  window.timeUntil = (event, text) => {
    window.timeTaken = undefined;
    addEventListener(event, ({ timeStamp }) => {
      requestAnimationFrame(function look() {
        const rows = [...document.querySelectorAll('${MESSAGE}')];
        const isThere = rows.some((row) => {
          const { top, bottom } = row.getBoundingClientRect();
          return row.textContent.includes(text) && bottom > 0 && top < innerHeight;
        });
        if (isThere) window.timeTaken = performance.now() - timeStamp;
        else requestAnimationFrame(look);
      });
    }, { once: true, capture: true });
  };
`;

/**
 * The listener has to be in place before `press` runs, and it hears one event only, so each timing
 * sets it up anew. The time counts from the event's own timestamp, which leaves out what
 * Playwright needs to send the press and to fetch the result.
 */
async function timeUntil(page: Page, event: string, text: string, press: () => Promise<void>) {
  await page.evaluate(([event, text]) => Reflect.get(window, 'timeUntil')(event, text), [event, text]);
  await press();
  const time = await page.waitForFunction('window.timeTaken');
  return Number(await time.jsonValue());
}

/** Has the first page of the history be as long as it is wanted. */
async function prepareHistory(context: BrowserContext, count: number) {
  await context.route('**/api/v1/im.history*', async (route) => {
    const response = await route.fetch();
    const { messages } = await response.json();
    // The server's newest message comes first and serves as the pattern for the rest. Copy 0 is
    // one minute older and reads `第 1 句`, copy 1 is two minutes older, and so on, each with an id
    // of its own so that none replaces another.
    const last = messages[0];
    const older = Array.from({ length: count }, (_, index) => {
      const ts = new Date(Date.parse(last.ts) - (index + 1) * 60_000).toISOString();
      return { ...last, _id: `history-${index}`, msg: `第 ${index + 1} 句`, ts, _updatedAt: ts };
    });
    await route.fulfill({ response, json: { success: true, messages: [last, ...older] } });
  });
}

const openRoom = (page: Page) =>
  page.getByTestId(`rooms-list-view-item-${PARTNER.name}`).filter({ visible: true }).click();

async function prepare(browser: Browser, { url }: RunningServer, count: number): Promise<Page> {
  const context = await browser.newContext(PHONE);
  // An init script runs again in each document the page loads, so `timeUntil` is still there after
  // the reloads in `timeOpening`. It and the route must be set before `signIn` loads the app.
  await context.addInitScript(TIME_PRESSES);
  await prepareHistory(context, count);
  const page = await signIn(context, url);
  await openRoom(page);
  // The newest of the copies being shown means that the long history has arrived; with the full
  // amount this may take far longer than the usual timeout.
  await page.locator(MESSAGE, { hasText: '第 1 句' }).first().waitFor({ timeout: 120_000 });
  return page;
}

async function timeOpening(page: Page): Promise<number> {
  // Starts the app afresh with the messages it has already stored. Waiting for the network to rest
  // keeps the work of starting up out of the time for opening the room.
  await page.reload();
  await page.getByTestId(`rooms-list-view-item-${PARTNER.name}`).first().waitFor();
  await page.waitForLoadState('networkidle');
  return timeUntil(page, 'click', LAST_WORDS, () => openRoom(page));
}

async function measureOpening(few: Page, many: Page): Promise<Measurement> {
  const times = { few: [] as number[], many: [] as number[] };
  for (let run = 0; run < OPENINGS; run++) {
    // Both pages take turns, so that a machine growing slower or faster during the run affects
    // both medians alike.
    times.few.push(await timeOpening(few));
    times.many.push(await timeOpening(many));
  }
  return {
    name: `opening a room with ${MANY} stored messages / with ${FEW}`,
    ratio: median(times.many) / median(times.few),
    limit: 1.3,
  };
}

type Row = { id: string; top: number; text: string; isInView: boolean };

/** The messages that hold a text, from the newest up, at each step on the way through them, until there were enough. */
async function* scrollUp(page: Page, hasText: string, enough: number) {
  // Counts by id, because rows that have left the screen may be unmounted and the page at one
  // moment holds only some of them.
  const seen = new Set<string>();
  let lastNews = Date.now();
  await page.locator(MESSAGE).last().hover();
  while (seen.size < enough) {
    const rows: Row[] = await page.locator(MESSAGE, { hasText }).evaluateAll((rows) =>
      rows.map((row) => {
        const { top, bottom } = row.getBoundingClientRect();
        const id = row.getAttribute('data-testid')!;
        return { id, top, text: row.textContent ?? '', isInView: bottom > 0 && top < innerHeight };
      }),
    );
    // The order in the document need not be that on the screen, so the rows are sorted by
    // position, the lowest and thus newest first.
    rows.sort((a, b) => b.top - a.top);
    const before = seen.size;
    for (const { id } of rows) seen.add(id);
    if (seen.size > before) lastNews = Date.now();
    else if (Date.now() - lastNews > PATIENCE)
      throw new Error(`Only ${seen.size} of ${enough} messages came`);
    // Handed out before the wheel turns and before the count is checked again, so the caller also
    // gets the step that reached `enough`.
    yield rows;
    await page.mouse.wheel(0, -600);
    await page.waitForTimeout(30);
  }
}

async function measureScrolling(page: Page): Promise<Measurement> {
  let most = 0;
  for await (const rows of scrollUp(page, '', SCROLLED)) most = Math.max(most, rows.length);
  // Scrolling has ended far up in the history, while the next measurement waits for its text
  // within the visible part.
  await page.getByTestId('nav-jump-to-bottom').click();
  return { name: `messages mounted at most while scrolling through ${SCROLLED}`, ratio: most, limit: 100 };
}

async function measureSending(page: Page): Promise<Measurement> {
  const times: number[] = [];
  for (let run = 0; run < SENT; run++) {
    // A different text in each run, or the message of the run before would end the wait at once.
    const text = `第 ${run} 次发送`;
    await page.getByTestId('messagebox-input').fill(text);
    await page.waitForTimeout(TYPING);
    times.push(await timeUntil(page, 'keydown', text, () => page.keyboard.press('Enter')));
  }
  return { name: 'milliseconds from pressing send to the text on screen', ratio: median(times), limit: 50 };
}

/** Notes the longest time between two pictures: a key that falls in between waits as long for its letter. */
const TIME_PICTURES = `
  let last = performance.now();
  requestAnimationFrame(function look() {
    const now = performance.now();
    window.longestWait = Math.max(window.longestWait, now - last);
    last = now;
    requestAnimationFrame(look);
  });
`;

/** How long a key waits at most while others write without a pause. */
async function timeBurst(page: Page, { url }: RunningServer, rid: string, text: string): Promise<number> {
  const input = page.getByTestId('messagebox-input');
  await input.fill('');
  // Also gives the value its start: `Math.max` with `undefined` is NaN, and would stay NaN with
  // each picture that follows.
  await page.evaluate('window.longestWait = 0');
  let isOver = false;
  const burst = control(url, 'burst', { as: PARTNER.username, rid, ...BURST, text }).then(() => {
    isOver = true;
  });
  // Typing goes on for as long as the server is writing, so that the longest wait falls into a
  // time when keys are really pressed.
  while (!isOver) await input.pressSequentially('字', { delay: 60 });
  await burst;
  await page.locator(MESSAGE).getByText(`${text} ${BURST.count}`, { exact: true }).waitFor();
  return page.evaluate<number>('window.longestWait');
}

async function measureBurst(page: Page, server: RunningServer, rid: string): Promise<Measurement[]> {
  await page.evaluate(TIME_PICTURES);
  const waits: number[] = [];
  // Counts from 1 because the last burst follows separately: 5 bursts are 4 here and one more, and
  // a trial has that one only. Its text differs from theirs, so that `scrollUp` can pick out its
  // messages alone.
  for (let run = 1; run < BURSTS; run++) waits.push(await timeBurst(page, server, rid, `第 ${run} 阵`));
  waits.push(await timeBurst(page, server, rid, '连发'));

  const shown = new Map<string, number>();
  let isInOrder = true;
  for await (const rows of scrollUp(page, '连发', BURST.count)) {
    // The time follows the text.
    for (const { id, text } of rows) shown.set(id, Number(/连发 (\d+?)\d\d:/.exec(text)?.[1]));
    const inView = rows.filter((row) => row.isInView).map(({ id }) => shown.get(id)!);
    // From the newest up the numbers must fall, as in 1000, 999, 998; two equal ones in view fail
    // as well. Once false, it stays false for all later steps.
    isInOrder &&= inView.every((number, place) => place === 0 || number < inView[place - 1]!);
  }
  // Compares numbers and ids, since either alone can mislead: 1000 ids with only 999 different
  // numbers mean that one message is there twice and another was not seen.
  const isWhole = new Set(shown.values()).size === BURST.count && shown.size === BURST.count;
  return [
    {
      name: `milliseconds a key waits at most while ${BURST.count} messages arrive`,
      ratio: median(waits),
      limit: 50,
    },
    {
      name: 'messages of the burst missing, doubled or out of order',
      ratio: isInOrder && isWhole ? 0 : 1,
      limit: 0,
    },
  ];
}

/**
 * Has to be done before the pages sign in, as `prepareHistory` copies the newest message and
 * `timeOpening` waits for these very words.
 */
async function writeLastWords({ url }: RunningServer): Promise<string> {
  const { username } = PARTNER;
  const { room } = await act<{ room: { _id: string } }>(url, username, 'POST im.create', {
    username: 'demo',
  });
  await act(url, username, 'POST chat.sendMessage', { message: { rid: room._id, msg: LAST_WORDS } });
  return room._id;
}

/** A room in a browser, as someone with years of history in it meets it. */
export async function measureRoom(): Promise<Measurement[]> {
  await buildWeb();
  const server = await startServer({ control: true, app: WEB_BUILD });
  const browser = await launchBrowser();
  try {
    const rid = await writeLastWords(server);
    const few = await prepare(browser, server, FEW);
    const many = await prepare(browser, server, MANY);
    // The entries are awaited from first to last. Opening comes first because it looks for the
    // last words on the screen, and the messages of sending and of the bursts would push them out
    // of view.
    return [
      await measureOpening(few, many),
      await measureScrolling(many),
      await measureSending(many),
      ...(await measureBurst(many, server, rid)),
    ];
  } finally {
    await browser.close();
    await server.stop();
  }
}
