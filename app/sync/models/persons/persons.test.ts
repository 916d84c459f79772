/** @jest-environment node */
import { browser, emptyBrowser, emptyFiles } from '../browser';
import { explore, type Model, type Step } from '../chance';
import { pass, resetClock } from '../clock';

import { emptyDevice } from './device';
import { calmDown, check } from './outcome';
import { generate, take } from './steps';
import { World } from './World';

// Milliseconds, 86,400,000 in all, so the one test below may explore for a whole day before Jest
// stops it.
jest.setTimeout(24 * 3_600_000);

/** What there is to see of the app. */
function describeWorld({ phone, wanted, url }: World) {
  if (!phone.isOn) return 'off';
  const { app, login } = phone.state;
  const seen = { root: app.root, url, user: login.user.username, wants: wanted.get(url) };
  const { choices, isAtForm, isLocked, questions } = phone;
  const open = { isAtForm, isLocked, isFetching: login.isFetching, isIn: login.isAuthenticated };
  return JSON.stringify({ ...seen, ...open, choices: choices.length, questions: questions.length });
}

const model: Model<{ steps: Step[] }> = {
  usual: {},
  generate,
  // Clock, browser and device are emptied before the first step, so a sequence meets nothing of
  // the one before it. The answer is undefined when nothing went wrong.
  async run({ steps }, tell) {
    await resetClock();
    emptyBrowser();
    const world = new World();
    emptyDevice(world.servers);
    try {
      world.phone.open();
      await pass(500);
      for (const step of steps) {
        tell?.(`  ${describeWorld(world)}\n${step.join(' ')}`);
        await take(world, step);
        // Stops at the step that brought the fault, so the last step told is the one to look at.
        if (world.fault) return world.fault;
      }
      tell?.(`  ${describeWorld(world)}\ncalm`);
      const early = await calmDown(world);
      tell?.(`  ${describeWorld(world)}\n${[...browser.errors].join('\n')}`);
      // A fault noted while calming down goes before what `calmDown` itself found. `check` comes
      // last because it logs everybody out, which would hide the earlier state.
      return world.fault ?? early ?? (await check(world));
    } finally {
      world.phone.close();
      await resetClock();
      await emptyFiles();
    }
  },
};

test('whoever wants in is inside, with nothing of anybody else', async () => {
  expect(await explore(model)).toEqual([]);
});
