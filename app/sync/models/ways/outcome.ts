import { MessageStatus } from '@/lib/messageStatus';

import { browser } from '../browser';
import type { Failure } from '../chance';
import { pass } from '../clock';
import type { Page } from './Page';
import { LATENCY } from './Server';
import { take } from './steps';
import type { Thing, World } from './World';

type Found = Failure | undefined;

/** Time passes while the open rooms are looked at. */
async function watch({ pages }: World, time: number) {
  for (let left = time; left > 0; left -= 10_000) {
    for (const page of pages) await page.watchUploads();
    await pass(Math.min(left, 10_000));
  }
}

/** All calls succeed, and a single page is left that somebody uses. */
export async function calmDown(world: World): Promise<Page> {
  const { pages, servers } = world;
  for (const { mishaps } of servers) mishaps.length = 0;
  browser.fullFor = 0;
  await watch(world, 10_000);
  pages[2]!.close();
  await take(world, ['cut']);
  await take(world, ['back']);
  const page = pages[0]!;
  await page.open();
  await watch(world, 130_000);
  if (!page.isIn) {
    await take(world, ['login', '0', 'me']);
    await watch(world, 20_000);
  }
  page.start(() => page.loadRooms());
  await pass(1000);
  return page;
}

/** Whatever has arrived is where somebody has sent it. */
function findStray({ servers, things }: World): Found {
  for (const { arrivals, url } of servers)
    for (const { msg, rid, tmid, u } of arrivals) {
      const isRight = (thing: Thing) =>
        thing.name === msg &&
        thing.server === url &&
        thing.userId === u._id &&
        thing.rid === rid &&
        thing.tmid === tmid;
      if (!things.some(isRight))
        return {
          kind: 'in the wrong place or from the wrong person',
          detail: JSON.stringify({ msg, url, rid, tmid, u }),
        };
    }
  return undefined;
}

/** Each thing has arrived once, or stands there as failed, and what has ended is gone. */
async function checkThing({ servers }: World, page: Page, thing: Thing): Promise<Found> {
  const { ended, isFile, isInGroup, isLetGo, name, rid, server, userId } = thing;
  const isHere = (each: { msg?: string | null; subscription: { id: string | null } }) =>
    each.msg === name && each.subscription.id === rid;
  const arrived = servers.flatMap(({ arrivals }) =>
    arrivals.filter((arrival) => arrival.msg === name && arrival.rid === rid),
  );
  const fail = (what: string): Failure => ({
    kind: `${isFile ? 'file' : 'text'} ${what}`,
    detail: JSON.stringify({ ...thing, arrived: arrived.map(({ at }) => at) }),
  });
  // A full device removes nothing either, until another logs in there.
  if (browser.wasFull && ended?.why === 'logged out') return undefined;
  // Nobody can call back what was on its way as another device deleted it.
  const isLate = ended?.why === 'deleted elsewhere' && servers.some((each) => each.hadLongWay(ended.at));
  if (isLate) return undefined;
  // What the server was already reading in that moment counts as sent before.
  if (ended && arrived.some(({ at }) => at > ended.at + 2 * LATENCY)) return fail(`sent after: ${ended.why}`);
  if (arrived.length > 1) return fail('sent twice');
  if (server !== page.server.url) return undefined;

  const row = (await page.findTexts()).find(isHere);
  const upload = (await page.findUploads()).find((each) => each.name === name);
  if (ended) return row || upload ? fail(`still there after: ${ended.why}`) : undefined;
  if (userId !== page.user.id) return undefined;
  if ((row && row.status !== MessageStatus.ERROR) || (upload && !upload.error))
    return fail('on its way for ever');
  const isUnstored = isInGroup && browser.wasFull;
  if (!arrived.length && !row && !upload && !isLetGo && !isUnstored) return fail('lost');
  if (arrived.length && (row || upload)) return fail('sent, and shown as failed');
  return undefined;
}

async function checkAll(world: World, page: Page): Promise<Found> {
  const stray = findStray(world);
  if (stray) return stray;
  for (const thing of world.things) {
    const found = await checkThing(world, page, thing);
    if (found) return found;
  }
  const bare = (await page.findUploads()).find(({ path }) => !browser.kept.has(path!));
  return bare && { kind: 'a row without its file', detail: bare.name! };
}

/** Nobody has to press "send again" because the line broke, and what was written first arrives first. */
async function findLeftBehind({ servers, things }: World, page: Page): Promise<Found> {
  const [failed] = await page.findTexts();
  if (failed) return { kind: 'text left behind', detail: failed.msg! };
  const arrived = servers.flatMap(({ arrivals }) => arrivals.map(({ msg, rid }) => `${rid} ${msg}`));
  const written = things.filter(({ ended }) => !ended).map(({ name, rid }) => `${rid} ${name}`);
  const isLate = (each: string, index: number) =>
    written.slice(0, index).some((former) => {
      const isSameRoom = former.split(' ')[0] === each.split(' ')[0];
      return isSameRoom && arrived.indexOf(former) > arrived.indexOf(each);
    });
  const early = written.find(isLate);
  return early ? { kind: 'text out of its order', detail: early } : undefined;
}

export async function check(world: World, page: Page, isHarmless: boolean): Promise<Found> {
  if (!page.isIn) return { kind: 'nobody can log in', detail: [...browser.errors].join('; ') };
  // Who logs in is in all pages, and nobody else.
  const other = world.pages.find(
    (each) => each.isIn && each.server === page.server && each.user.id !== page.user.id,
  );
  if (other) return { kind: 'two persons in one browser', detail: `${page.user.id} and ${other.user.id}` };
  const found =
    (await checkAll(world, page)) ??
    (isHarmless && !world.hadLongBreak ? await findLeftBehind(world, page) : undefined);
  if (found) return found;
  // "Send again" for all that has failed.
  const { app, context } = page;
  for (const row of await page.findTexts()) page.start(() => app.resendMessage(context!, row));
  for (const row of await page.findUploads()) page.start(() => app.retryUpload(context!, row));
  await pass(10_000);
  const left = [...(await page.findTexts()), ...(await page.findUploads())];
  if (left.length) return { kind: 'can’t be sent again', detail: left.map(({ id }) => id).join() };
  return checkAll(world, page);
}
