/*
 * Drives the tracker with fake timers, so that each pause decides which of its two delays has run
 * out: 100 ms for what is at hand, and a further 300 ms for the server. The look-ups are mocked,
 * and the checks read the last offer handed to show or the calls that reached a mock.
 */
import type { ServerContext } from '@/sync/context';

import { lookUpEverywhere, lookUpHere, type Suggestion } from './lookUp';
import { createTracker } from './tracker';

jest.mock('./lookUp', () => ({
  ...jest.requireActual('./lookUp'),
  lookUpHere: jest.fn(),
  lookUpEverywhere: jest.fn(),
}));
const mockEncrypted = jest.fn(async () => false);
// Reached through an arrow function, as jest lifts this call above the constant; the name must
// begin with "mock" to be allowed in here.
jest.mock('@/sync/rooms/heardNow', () => ({ isEncryptedNow: () => mockEncrypted() }));
jest.useFakeTimers();

const row = (name: string): Suggestion => ({ key: name, chosen: name, kind: 'command' });

function start(context = {}) {
  let text = '';
  const show = jest.fn();
  const read = () => ({ text, cursor: text.length });
  const tracker = createTracker({ context: context as ServerContext, rid: 'r', read, show });
  // Pauses add up over calls: timers left from one text are still running when the next is typed.
  const type = async (next: string, pause: number) => {
    text = next;
    tracker.follow();
    await jest.advanceTimersByTimeAsync(pause);
  };
  return { type, show, tracker };
}

const shown = (show: jest.Mock) => show.mock.lastCall[0]?.suggestions;

beforeEach(() => {
  jest.clearAllMocks();
  jest.mocked(lookUpHere).mockImplementation(async (_, { keyword }) => [row(`here ${keyword}`)]);
});

it('shows what is at hand first, and asks the server once for a burst of keys', async () => {
  jest.mocked(lookUpEverywhere).mockResolvedValue([row('both')]);
  const { type, show } = start();
  await type('@', 150);
  expect(shown(show)).toEqual([row('here ')]);
  await type('@张', 150);
  await type('@张伟', 500);
  expect(shown(show)).toEqual([row('both')]);
  expect(lookUpEverywhere).toHaveBeenCalledTimes(1);
});

it('drops the answer to an older question, and any after it has stopped', async () => {
  const { type, show, tracker } = start();
  let answer = (_: Suggestion[]) => {};
  const answerLater = () => new Promise<Suggestion[]>((resolve) => (answer = resolve));
  jest.mocked(lookUpEverywhere).mockImplementation(answerLater);
  await type('@a', 500);
  // The second question overwrites answer, so the first resolver is kept to be called out of turn.
  const answerOld = answer;
  await type('@ab', 500);
  answerOld([row('old')]);
  await jest.advanceTimersByTimeAsync(0);
  expect(shown(show)).toEqual([row('here ab')]);

  tracker.stop();
  answer([row('late')]);
  await jest.advanceTimersByTimeAsync(0);
  expect(show).toHaveBeenLastCalledWith(undefined);
});

it('offers nothing more for a sign once dismissed, but does for the next one', async () => {
  const { type, show, tracker } = start();
  await type(':a', 150);
  tracker.dismiss(show.mock.lastCall[0].trigger);
  await type(':ab', 150);
  expect(show).toHaveBeenLastCalledWith(undefined);
  // The new sign stands at 4, not at 0 where the dismissed one does.
  await type(':ab :c', 150);
  expect(shown(show)).toEqual([row('here c')]);
});

it('asks for previews of a command, but never tells the server what is typed in an encrypted room', async () => {
  const getCommandPreview = jest.fn(async () => []);
  const commands = { query: () => ({ fetch: async () => [{ providesPreview: true }] }) };
  const { type } = start({ database: { get: () => commands }, client: { getCommandPreview } });
  await type('/pic 猫', 500);
  expect(getCommandPreview).toHaveBeenCalledWith('pic', 'r', '猫');
  await type('@张', 500);
  expect(lookUpEverywhere).toHaveBeenLastCalledWith(expect.anything(), expect.anything(), undefined);

  // This outlives clearAllMocks, so a test placed after this one would start with an encrypted
  // room.
  mockEncrypted.mockResolvedValue(true);
  await type('/pic 秘密', 500);
  expect(getCommandPreview).toHaveBeenCalledTimes(1);
  await type('@张伟明天签合同', 500);
  expect(lookUpEverywhere).toHaveBeenLastCalledWith(expect.anything(), expect.anything(), 'r');
});
