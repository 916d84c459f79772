import { MessageStatus } from '@/lib/messageStatus';

import { browser } from '../browser';
import type { Chance, Step } from '../chance';
import { pass } from '../clock';
import { CURRENT, type Page } from './Page';
import { MISHAPS, type Mishap } from './Server';
import { type World, URLS } from './World';

const isFailed = ({ status }: { status: number | null }) => status === MessageStatus.ERROR;

/** What the user of a page does; most of it only where somebody is logged in. */
const DEEDS: Record<string, (world: World, page: Page, value?: string) => unknown> = {
  text(world, page, place) {
    const thing = world.add(page, false, Number(place === 'r1'), place === 'thread');
    const { name: msg, rid, tmid } = thing;
    const { app, context } = page;
    page.start(() =>
      app
        .sendMessage(context!, { rid, msg, tmid, endsDraft: true })
        .catch(() => world.end(thing, 'went back to its field')),
    );
  },

  /** One text to both rooms. */
  group(world, page) {
    const first = world.add(page, false);
    const things = [first, world.add(page, false, 1, false, first.name)];
    const rooms = things.map(({ rid }) => ({ rid, name: rid, t: 'channels' as const }));
    // The user is told only at the end what could not even be stored.
    for (const thing of things) thing.isInGroup = true;
    page.start(() => page.app.sendTextToRooms(page.context!, rooms, first.name).finished);
  },

  /** As `uploads/sendFileMessage.ts` has it. */
  async file(world, page, place) {
    const thing = world.add(page, true, Number(place === 'r1'), place === 'thread');
    const { app, context } = page;
    const file = await app.files.keep({ uri: '', name: thing.name });
    page.start(() =>
      app.sendFileMessage(context!, { rid: thing.rid, tmid: thing.tmid, file }).catch(() => {
        world.end(thing, 'was told as not sent');
        return app.files.remove(file.path);
      }),
    );
  },

  async again(_, { app, context, findTexts, start }) {
    const row = (await findTexts()).find(isFailed);
    if (row) start(() => app.resendMessage(context!, row));
  },

  async fileAgain(_, { app, context, findUploads, start }) {
    const row = (await findUploads()).find(({ error }) => error);
    if (row) start(() => app.retryUpload(context!, row));
  },

  async giveUp(world, { app, context, findTexts, start }) {
    const row = (await findTexts()).find(isFailed);
    if (!row) return;
    const thing = world.find(row.msg, row.subscription.id)!;
    // The page may end before it tells how that went.
    thing.isLetGo = true;
    start(async () => {
      if (await app.deleteLocalMessage(context!, row)) world.end(thing, 'given up');
      else thing.isLetGo = false;
    });
  },

  /** The cross beside a file. On another page's upload it does nothing. */
  async cancel(world, { app, context, findUploads, start }) {
    const row = (await findUploads()).at(-1);
    if (!row || !(row.error || app.isUploadActive(row.id))) return;
    const thing = world.find(row.name, row.subscription.id)!;
    thing.isLetGo = true;
    const cancel = row.error ? app.removeUpload : app.cancelUpload;
    start(() => cancel(context!, row).then(() => world.end(thing, 'cancelled')));
  },

  switch: (_, page) => page.start(() => page.select(URLS.find((url) => url !== page.context!.server)!)),

  /** Somebody who was told what waits, and said yes. */
  logout(world, page) {
    const there = () => world.things.filter(({ server }) => server === url);
    const { url } = page.server;
    there().forEach((thing) => (thing.isLetGo = true));
    page.start(async () => {
      await page.logOut();
      there().forEach((thing) => world.end(thing, 'logged out'));
    });
  },

  /** On another device. */
  delete(world, { server }) {
    const arrival = server.arrivals.findLast(({ deletedAt, _id }) => !deletedAt && !_id.startsWith('file'));
    if (!arrival) return;
    arrival.deletedAt = Date.now();
    world.end(world.find(arrival.msg, arrival.rid), 'deleted elsewhere');
  },

  /** The server ends all sessions, as after a new password. */
  expire: (_, { server }) => server.sessions.clear(),
};

const close = (page: Page) => page.close();

/** What happens in the share window, which closes once it has arrived. As `share/sending.ts` has it. */
async function share(world: World, isFile: boolean) {
  const page = world.pages[2]!;
  // A notice covers it while something is being sent.
  if (page.slot) return;
  await page.open();
  await pass(100);
  if (!page.isIn) return close(page);
  const { app, context } = page;
  const thing = world.add(page, isFile);
  const { name, rid } = thing;
  const file = isFile && (await app.files.keep({ uri: '', name }));
  page.start(async () => {
    try {
      const isSent = file
        ? (await app.sendFileMessage(context!, { rid, file })) === 'sent'
        : await app.sendMessage(context!, { rid, msg: name });
      if (isSent) close(page);
    } catch {
      world.end(thing, 'was told as not sent');
    }
  });
}

const EVENTS: Record<string, (world: World, ...values: string[]) => unknown> = {
  open: ({ pages }, index) => pages[Number(index)]!.open(),
  close: ({ pages }, index) => close(pages[Number(index)]!),
  login(world, index, userId, delay) {
    const page = world.pages[Number(index)]!;
    if (!page.slot || page.isBusy || page.user.token) return;
    const url = browser.secrets.get(CURRENT);
    const theirs = () => world.things.filter((thing) => thing.server === url && thing.userId !== userId);
    // The session may end before the login does, and the chats are gone nevertheless.
    theirs().forEach((thing) => (thing.isLetGo = true));
    page.start(async () => {
      await page.logIn(userId!, Number(delay ?? 0));
      if (page.user.id === userId) theirs().forEach((thing) => world.end(thing, 'another logged in'));
    });
  },
  share: (world) => share(world, false),
  shareFile: (world) => share(world, true),
  closeShare: ({ pages }) => close(pages[2]!),
  fail: ({ servers }, call, mishap) =>
    servers.forEach(({ mishaps }) => mishaps.push({ call: call!, mishap: mishap as Mishap })),
  cut: (world) => world.cut(),
  back: (world) => world.bringBack(),
  away: (world, time) => world.sleep(Number(time)),
  /** The device has no room for the next write. */
  full: () => void (browser.fullFor = 1),
  wait: (_, time) => pass(Number(time)),
};

export async function take(world: World, [name, ...values]: Step) {
  const event = EVENTS[name];
  if (event) return event(world, ...values);
  const page = world.pages[Number(values[0])]!;
  if (page.isIn) await DEEDS[name]!(world, page, values[1]);
}

/** Whether all texts have to arrive by themselves, save where the line was away for long. */
export function isHarmless(steps: Step[]) {
  const own = ['text', 'delete'];
  // What was written long before a start waits for its user.
  if (!steps.some(([name, , mishap]) => name === 'away' || mishap === 'many')) own.push('open', 'close');
  return steps.every(([name, of, mishap]) => {
    if (name === 'fail') return of === 'text' && mishap !== 'refuse';
    return ['cut', 'back', 'away', 'wait'].includes(name) || (own.includes(name) && of === '0');
  });
}

/** Somebody writes on a weak line, and either looks into other apps or starts this one anew. */
function generateWalk({ below, pick }: Chance): Step[] {
  const pause = pick(['away', 'restart']);
  const makeSteps = (): Step[] => {
    const name = pick(['text', 'text', 'text', 'fail', 'cut', 'back', 'back', 'delete', pause]);
    if (name === 'text') return [[name, '0', pick(['r0', 'r0', 'r1', 'thread'])]];
    if (name === 'fail') return [[name, 'text', pick(['many', 'dead', 'lost', 'late', 'slow', 'bare'])]];
    if (name === 'delete') return [[name, '0']];
    if (name === 'away') return [[name, pick(['3000', '300000'])]];
    return name === 'restart'
      ? [
          ['close', '0'],
          ['open', '0'],
        ]
      : [[name]];
  };
  const wait = (): Step => ['wait', pick(['400', '1500', '5000', '20000'])];
  return Array.from({ length: 8 + below(20) }, () => [...makeSteps(), wait()]).flat();
}

/** Each sequence has a few of all that can happen, and those often: what is rare alone is then met together. */
export function generate(chance: Chance): { steps: Step[] } {
  const { below, pick } = chance;
  if (!below(4)) return { steps: generateWalk(chance) };
  const rare = [...Object.keys(DEEDS), ...Object.keys(EVENTS)].filter(() => below(3) === 0);
  const names = ['text', 'file', 'fail', 'fail', ...rare];
  if (rare.includes('cut')) names.push('back');
  if (rare.includes('logout') || rare.includes('expire')) names.push('login');
  if (rare.includes('close')) names.push('open', 'open');
  const isAlone = below(2) > 0;

  const makeStep = (): Step => {
    const name = pick(names);
    const index = isAlone ? '0' : pick(['0', '1']);
    if (name === 'fail')
      return [name, pick(['text', 'text', 'file', 'file', 'logout', 'changes']), pick(MISHAPS)];
    if (name === 'text' || name === 'file') return [name, index, pick(['r0', 'r0', 'r1', 'thread'])];
    if (name === 'login') return [name, index, pick(['me', 'me', 'li']), pick(['0', '0', '700'])];
    if (name === 'wait' || name === 'away') return [name, pick(['700', '5000', '70000'])];
    if (name in DEEDS || name === 'open' || name === 'close') return [name, index];
    return [name];
  };
  // Often so soon that what was begun is half done.
  const wait = (): Step[] => (below(3) ? [['wait', pick(['0', '5', '15', '25', '50', '400', '1500'])]] : []);
  const steps = Array.from({ length: 5 + below(14) }, () => [makeStep(), ...wait()]).flat();
  return { steps: isAlone ? steps : [['open', '1'], ['wait', '50'], ...steps] };
}
