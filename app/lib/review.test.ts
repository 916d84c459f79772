/*
 * Plays through the request for a rating: successes are counted, the remembered answer is read,
 * and an alert follows after a pause. Each test loads the module anew, since its count of
 * successes lasts as long as the module does. Clock, storage and alerts are replaced, so that
 * `alerts` holds what was asked and `answer` what was stored.
 */
import i18n from '@/i18n';
import { REVIEW_KEY } from '@/lib/storageKeys';
import type { AlertOptions } from '@/platform/alert.types';

const DAY = 86_400_000;
const NOW = new Date('2024-05-06T07:08:09Z').getTime();

/**
 * An object is stored as JSON, a string as it stands, which allows for unreadable content. `link`
 * is null for no store, because undefined would bring back the default.
 */
type Situation = { stored?: object | string; isFDroidBuild?: boolean; link?: string | null };

/** The module as at the start of the app, on a device that remembers `stored`. */
function start({ stored, isFDroidBuild = false, link = 'store://app' }: Situation = {}) {
  const memory = new Map<string, string>();
  if (stored) memory.set(REVIEW_KEY, typeof stored === 'string' ? stored : JSON.stringify(stored));
  const alerts: AlertOptions[] = [];
  let review!: typeof import('./review');
  jest.isolateModules(() => {
    jest.doMock('@/platform/buildSettings', () => ({ isFDroidBuild }));
    jest.doMock('@/platform/appStore', () => ({ STORE_NAME: 'Store', STORE_REVIEW_LINK: link ?? undefined }));
    jest.doMock('@/platform/links', () => ({ links: { open: async () => {} } }));
    jest.doMock('@/platform/alert', () => ({ showAlert: (alert: AlertOptions) => alerts.push(alert) }));
    jest.doMock('@/platform/keyValueStore', () => ({
      keyValueStore: {
        getItem: async (key: string) => memory.get(key) ?? null,
        setItem: async (key: string, value: string) => void memory.set(key, value),
      },
    }));
    review = require('./review');
  });
  const succeed = async (times: number) => {
    for (let i = 0; i < times; i++) review.pushPositiveEvent();
    // Covers the pause before the alert, and lets the stored answer be read first, since the timer
    // is only set after that.
    await jest.advanceTimersByTimeAsync(2000);
  };
  return { alerts, succeed, answer: () => JSON.parse(memory.get(REVIEW_KEY) ?? 'null') };
}

beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

// The count stops at five, so the ten later successes can't reach the threshold again.
it('asks once in a run, after the fifth success', async () => {
  const { alerts, succeed } = start();
  await succeed(4);
  expect(alerts).toHaveLength(0);
  await succeed(1);
  await succeed(10);
  expect(alerts).toHaveLength(1);
});

// Days are rounded: 6.4 becomes 6, less than the 7 required, while 6.5 becomes 7 and is enough.
// With nothing stored, the time counts from 1970 and the user is asked.
it.each<[string, Situation, number]>([
  ['6.4 days after it was put off', { stored: { lastReview: NOW - 6.4 * DAY } }, 0],
  ['6.5 days after it was put off', { stored: { lastReview: NOW - 6.5 * DAY } }, 1],
  ['who has answered', { stored: { doneReview: true } }, 0],
  ['where the answer can not be read', { stored: 'no JSON' }, 0],
  ['in a build without a store', { isFDroidBuild: true }, 0],
  ['in a browser', { link: null }, 0],
])('%s', async (_case, situation, asked) => {
  const { alerts, succeed } = start(situation);
  await succeed(5);
  expect(alerts).toHaveLength(asked);
});

// Putting it off stores the time of the press, which is `NOW` plus the 2000 milliseconds that
// `succeed` let pass.
it.each([
  ['Review_app_yes', { doneReview: true }],
  ['Review_app_no', { doneReview: true }],
  ['Review_app_later', { lastReview: NOW + 2000 }],
] as const)('%s is remembered', async (key, answer) => {
  const review = start();
  await review.succeed(5);
  const button = review.alerts[0]?.buttons?.find(({ text }) => text === i18n.t(key));
  button?.onPress?.();
  await jest.advanceTimersByTimeAsync(0);
  expect(review.answer()).toEqual(answer);
});
