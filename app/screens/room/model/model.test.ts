/** @jest-environment node */
import { explore, type Model, type Step } from '@/sync/models/chance';
import { live, pass, resetClock, START } from '@/sync/models/clock';
import { mockDisk, reported, resetAround } from '@/sync/models/oneDevice/around';
import { LATENCY, MINUTE } from '@/sync/models/oneDevice/BaseServer';

import { Device } from './Device';
import { check } from './outcome';
import { Server } from './Server';
import { generate, type Settings, take, type World } from './steps';

// A whole day, as exploring many runs would take far longer than Jest's default limit of five
// seconds.
jest.setTimeout(24 * 3_600_000);

/** What there is to see. */
async function describeWorld({ server, device }: World) {
  // join turns null and undefined into nothing, so a row without status or type is just its id.
  const rows = (await device.rows()).map(({ id, status, t }) => [id, status || '', t].join(''));
  const [room] = await device.context.database.get('subscriptions').query().fetch();
  // Told in milliseconds from START, like the time in front. Without a subscription on the device
  // there is no such date.
  const since = room ? room.lastOpen && +room.lastOpen - START : 'no member';
  const all = server.messages.map(({ _id }) => _id);
  return `${Date.now() - START} ms; device: ${rows.join(' ')}, in step until ${since}; server: ${all.join(' ')}`;
}

/** All calls succeed again, and an ordinary moment comes. */
async function calmDown(world: World, moment: Settings['moment']) {
  // Faults must end before the connection is back, or what follows would still fail and the
  // outcome would say nothing about recovery.
  world.server.rules = [];
  mockDisk.failures = 0;
  await take(world, ['back']);
  await pass(8000);
  if (moment === 'reconnect') {
    await take(world, ['open']);
    await pass(1000);
    await take(world, ['cut']);
    await pass(100);
    await take(world, ['back']);
  } else if (moment === 'reopen') await take(world, ['leave']);
  else if (moment === 'restart') await take(world, ['restart']);
  // Whatever the moment was, the room is opened at the end, so that the check finds it on the
  // screen.
  await take(world, ['open']);
  await pass(4000);
  if (moment === 'patience') await pass(120_000);
}

const model: Model<Settings & { steps: Step[] }> = {
  usual: { past: 3, isMember: true, lag: 15, skew: 0, moment: 'reopen' },
  generate,
  async run({ steps, past, isMember, lag, skew, moment }, tell) {
    await resetClock();
    resetAround();
    // The job's callback names device, which is declared only on the next line. It must not run
    // before then, or the access would throw.
    const server = new Server(isMember, lag, skew, (job) => live(device.life, job));
    const device = new Device(server);
    const world = { server, device };
    // With a past of 3 the messages lie 63, 62 and 61 minutes before START, posted oldest first
    // and without events or unread counts.
    for (let index = past; index > 0; index--)
      server.post({ ts: new Date(START - 60 * MINUTE - index * MINUTE) }, true);
    try {
      device.start();
      await pass(1000);
      for (const step of steps) {
        tell?.(`  ${await describeWorld(world)}\n${step.join(' ')}`);
        await take(world, step);
        await pass(LATENCY);
      }
      tell?.(`  ${await describeWorld(world)}\n${moment}`);
      await calmDown(world, moment);
      tell?.(`  ${await describeWorld(world)}\n${reported().join('\n')}`);
      // Awaited here, so that the check is done before finally empties the device.
      return await check(world);
    } finally {
      await device.empty();
    }
  },
};

test('a room ends up as the server has it', async () => {
  // explore answers with a list, and an empty one means that no run went wrong.
  expect(await explore(model)).toEqual([]);
});
