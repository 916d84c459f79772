/** @jest-environment node */
import { explore, type Model, type Step } from '../chance';
import { pass, resetClock, settle } from '../clock';

import { type App, loadApp, makeKeys, reported, resetDevices } from './loadApp';
import { calmDown, check } from './outcome';
import { generate, take } from './steps';
import { NAMES, type Settings, World } from './World';

jest.setTimeout(24 * 3_600_000);

const apps = new Map<string, App>();

beforeAll(async () => {
  await makeKeys(24);
  for (const name of NAMES) apps.set(name, loadApp());
});

/** What there is to see of each device. */
async function describeWorld({ devices, server }: World) {
  const lines = devices.map(async (device) => {
    if (!device.isIn) return `${device.name} is logged out`;
    const { enabled, banner } = device.encryption;
    const rows = await device.findMessages().catch(() => []);
    const messages = rows.map(({ msg, status, t, e2e }) => `${msg?.slice(0, 12)} ${t} ${e2e} ${status}`);
    return [device.name, device.line.isUp ? 'up' : 'cut', enabled, banner, ...messages].join('; ');
  });
  const holders = [...server.members.values()].filter(({ E2EKey }) => E2EKey).map(({ _id }) => _id);
  return [...(await Promise.all(lines)), `room key ${server.room.e2eKeyId}, held by ${holders}`].join('\n  ');
}

const model: Model<Settings & { steps: Step[] }> = {
  usual: { isOn: true, isEncrypted: true, members: 'ab', logins: 'a1 b1', pace: 300, hearing: 0 },
  generate,
  async run({ steps, ...settings }, tell) {
    await resetClock();
    resetDevices();
    const world = new World(apps, settings);
    try {
      for (const name of settings.logins.split(' ')) {
        await take(world, ['login', name]);
        await pass(1500);
      }
      for (const step of steps) {
        tell?.(`  ${await describeWorld(world)}\n${step.join(' ')}`);
        await take(world, step);
        await pass(settings.pace);
      }
      const early = await calmDown(world);
      tell?.(`  ${await describeWorld(world)}\n${reported().join('\n')}`);
      return world.server.fault ?? early ?? (await check(world));
    } finally {
      for (const device of world.devices) await device.empty();
      await settle();
    }
  },
};

test('whoever may read a text can, and nobody else', async () => {
  expect(await explore(model)).toEqual([]);
});
