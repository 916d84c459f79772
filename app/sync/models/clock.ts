import { AsyncLocalStorage } from 'node:async_hooks';

// A clock that goes on as soon as nothing is under way any more, so that days of waiting take a moment. To be imported first.

/** One run of the app on one device. What it has started does nothing more once it has ended. */
export type Life = { isOver: boolean };

const lives = new AsyncLocalStorage<Life | undefined>();

export const START = Date.UTC(2024, 4, 6, 10);

jest.useFakeTimers({
  now: START,
  doNotFake: ['nextTick', 'setImmediate', 'clearImmediate', 'queueMicrotask', 'performance', 'hrtime'],
});

export const currentLife = () => lives.getStore();

/** Runs the app's code as part of a life; without one, that of the world around it. */
export const live = <T>(life: Life | undefined, job: () => T): T => lives.run(life, job);

let underWay = 0;

/** For what really takes time: the clock stands still meanwhile. */
export async function counted<T>(job: () => Promise<T> | T): Promise<T> {
  underWay++;
  try {
    return await job();
  } finally {
    underWay--;
  }
}

type Timer = { at: number; every?: number; life?: Life };
let timers: Timer[] = [];

const turns = new Set<unknown>();

/** So a database takes its turns. It outlives the app's run, and nobody need let time pass for it. */
function takeTurn(job: () => void) {
  const turn = setImmediate(() => {
    turns.delete(turn);
    live(undefined, job);
  });
  turns.add(turn);
  return turn;
}

for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name] as (job: () => void, wait: number) => unknown;
  globalThis[name] = ((job: (...args: unknown[]) => void, wait = 0, ...args: unknown[]) => {
    if (!wait) return takeTurn(() => job(...args));
    const life = currentLife();
    timers.push({ at: Date.now() + wait, life, every: name === 'setInterval' ? wait : undefined });
    return start(() => void (life?.isOver || live(life, () => job(...args))), wait);
  }) as never;
}

const clear = globalThis.clearTimeout;
globalThis.clearTimeout = ((timer: never) =>
  turns.delete(timer) ? clearImmediate(timer) : clear(timer)) as never;

/** Ends when all that can happen at this time has happened. */
export async function settle() {
  for (let quiet = 0; quiet < 4; quiet++) {
    await new Promise((resolve) => setImmediate(resolve));
    if (underWay) quiet = -1;
  }
}

/** Lets time pass, from one timer to the next. */
export async function pass(time: number) {
  const end = Date.now() + time;
  await settle();
  while (Date.now() < end) {
    const next = Math.min(end, ...timers.map(({ at }) => at));
    jest.advanceTimersByTime(next - Date.now());
    timers = timers.flatMap((timer) => {
      if (timer.life?.isOver) return [];
      if (timer.at > next) return timer;
      return timer.every ? { ...timer, at: timer.at + timer.every } : [];
    });
    await settle();
  }
}

/** The device sleeps: time passes without any timer going off. */
export function jump(time: number) {
  timers = timers.map((timer) => ({ ...timer, at: timer.at + time }));
  jest.setSystemTime(Date.now() + time);
}

/** Lets as much time pass as something takes that waits for others in turn. */
export async function passUntil<T>(work: Promise<T>): Promise<T> {
  let isOver = false;
  const end = () => void (isOver = true);
  work.then(end, end);
  for (await settle(); !isOver;) await pass(50);
  return work;
}

/** For the world around the app: on a line, or in a user's head. */
export const sleep = (time: number) =>
  live(undefined, () => new Promise<void>((resolve) => setTimeout(resolve, time)));

/** Drops what was still to come, and begins anew. */
export async function resetClock() {
  await settle();
  jest.clearAllTimers();
  timers = [];
  jest.setSystemTime(START);
}
