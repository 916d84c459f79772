/*
 * Runs walks of a reader through a room and expects none to fail. The written ones are lists of
 * words, each run as a test of its own on a phone or a tablet; the random ones are made by
 * `explore` and run only on request. Both go through `readersPlace`, so a failing random walk can
 * be written down here as words.
 */
import { explore } from '../app/sync/models/chance';
import { expect, test } from './fixtures';
import { readersPlace } from './readersPlace';

const WAYS = [
  [
    'write 30',
    'say 3',
    'wheel 40',
    'write 30',
    'say 3',
    'newest',
    'page PageUp',
    'say 25',
    'newest',
    'say 3',
  ],
  ['scroll 300', 'say 3', 'newest', 'into', 'tab 20', 'say 25', 'tab 9', 'say 1'],
  [
    'notification 25',
    'say 3',
    'link 200',
    'say 3',
    'edit 190',
    'line cut',
    'say 3',
    'line back',
    'newest',
    'say 1',
  ],
  // Heights that are known late.
  ['say 25', 'say 25', 'slow 8', 'notification 165', 'notification 38'],
  [
    'notification 55',
    'notification 20',
    'react 22',
    'notification 30',
    'say 3',
    'search 45',
    'send picture',
    'say 1',
  ],
  // Covered while most rows above are not measured yet.
  ['say 3', 'scroll 300', 'leave search', 'leave info'],
  // What everybody does all day.
  [
    'send picture',
    'say 1',
    'send file',
    'say 1',
    'send reply',
    'say 1',
    'send quote',
    'say 1',
    'open emojis',
  ],
  [
    'leave search files',
    'say 1',
    'leave info keyboard',
    'say 1',
    'scroll 300',
    'open keyboard',
    'send text',
    'say 1',
  ],
];

const TABLET_WAYS = [['send reply', 'say 1', 'send picture', 'say 1', 'scroll 300', 'leave info files']];

const ALL_WAYS = [
  ...WAYS.map((way) => ({ way, size: 'phone' as const })),
  ...TABLET_WAYS.map((way) => ({ way, size: 'tablet' as const })),
];

for (const { way, size } of ALL_WAYS) {
  test(`a reader’s place on a ${size} is their own: ${way.join(', ')}`, async ({ browser, server }) => {
    test.slow();
    // "leave search files" becomes `['leave', 'search', 'files']`: the step, its value and, for
    // `leave`, a panel.
    const steps = way.map((step) => step.split(' ') as [string, ...string[]]);
    // A walk that holds yields `undefined`; otherwise the failure itself appears in the report,
    // with the step it happened at.
    expect(await readersPlace(browser, server).run({ steps, size })).toBeUndefined();
  });
}

// Random ones, as with the models in `app/sync/models`, whose README tells how to ask for them.
test('a reader’s place is their own, wherever chance leads', async ({ browser, server }) => {
  // Either variable is enough to run it.
  test.skip(!process.env.LASTS && !process.env.STEPS);
  // Zero turns the time limit off, as the length is set by whoever asks.
  test.setTimeout(0);
  expect(await explore(readersPlace(browser, server))).toEqual([]);
});
