/** @jest-environment node */
import { explore, type Model, type Step } from '@/sync/models/chance';
import { live, pass, resetClock, START } from '@/sync/models/clock';
import { mockDisk, reported, resetAround } from '@/sync/models/oneDevice/around';
import { LATENCY } from '@/sync/models/oneDevice/BaseServer';

import { Device, prepareServer } from './Device';
import { check } from './outcome';
import { Server } from './Server';
import { generate, type Settings, take, type World } from './steps';

// A day, as exploring may go on far beyond Jest's usual limit for a test.
jest.setTimeout(24 * 3_600_000);

/** What there is to see: each room with what is unread there, whether it is bold, and its last message. */
async function describeWorld({ server, device }: World) {
  type Shown = { rid: string; unread: number; alert: boolean; open: boolean; f: boolean };
  // A favourite with two unread, bold, hidden and with the last message m7 reads `dm*(2! closed
  // m7)`.
  const show = ({ rid, unread, alert, open, f }: Shown, last = '-') =>
    `${rid}${f ? '*' : ''}(${unread}${alert ? '!' : ''}${open ? '' : ' closed'} ${last})`;
  const here = (await device.rows()).map((row) => show(row, row.lastMessage?.msg));
  const there = [...server.members.values()].map((each) =>
    show(each, server.rooms.get(each.rid)?.lastMessage?.msg),
  );
  return `${Date.now() - START} ms; device: ${here.join(' ')}\n  server: ${there.join(' ')}`;
}

/** All calls succeed again, and an ordinary moment comes. */
async function calmDown(world: World, moment: Settings['moment']) {
  // Rules and disk failures go first, or the steps below could still fail. `back` does nothing
  // when the connection is up.
  world.server.rules = [];
  mockDisk.failures = 0;
  await take(world, ['here']);
  await take(world, ['back']);
  await pass(8000);
  if (moment === 'reconnect') {
    await take(world, ['cut']);
    await pass(100);
    await take(world, ['back']);
  } else if (moment === 'restart') await take(world, ['restart']);
  // For `none` nothing else happens after the 8 seconds: neither a new connection nor a restart,
  // just 15 more seconds.
  await pass(moment === 'patience' ? 120_000 : 15_000);
}

const model: Model<Settings & { steps: Step[] }> = {
  usual: { lag: 15, apart: 0, skew: 0, hearing: 0, moment: 'patience' },
  generate,
  async run({ steps, lag, apart, skew, hearing, moment }, tell) {
    await resetClock();
    resetAround();
    await prepareServer();
    // The callback names `device`, which is only declared below. It works because it is not called
    // until the server emits, and the constructor of `Server` must not do that.
    const server = new Server(apart, lag, skew, (job) => live(device.life, job));
    server.hearing = hearing;
    const device = new Device(server);
    const world = { server, device };
    try {
      device.start();
      await pass(1000);
      for (const step of steps) {
        // Without `tell` the argument is not evaluated either, so a usual run does not read the
        // device's rows between steps.
        tell?.(`  ${await describeWorld(world)}\n${step.join(' ')}`);
        await take(world, step);
        await pass(LATENCY);
      }
      tell?.(`  ${await describeWorld(world)}\n${moment}`);
      await calmDown(world, moment);
      tell?.(`  ${await describeWorld(world)}\n${reported().join('\n')}`);
      // The `await` matters: without it `finally` would empty the device while `check` is still
      // reading from it.
      return await check(world);
    } finally {
      await device.empty();
    }
  },
};

test('the list of rooms ends up as the server has it', async () => {
  expect(await explore(model)).toEqual([]);
});
