/*
 * Checks which reports leave the device, which are only kept there and which are dropped,
 * depending on the user's choice, the callbacks and the kind of error. Each test starts from
 * freshly loaded modules, because the choice, the waiting reports and the callbacks live in module
 * variables. What reaches the sink collects in `sent`, while `latest` shows what was recorded
 * whether sent or not.
 */
import type { KeptEntry } from '@/platform/reporting.types';

type Log = typeof import('./log');

/** The module as at the start of the app, with a sink that notes what would leave the device. */
function start(isFDroidBuild = false) {
  let log!: Log;
  let latest!: () => readonly KeptEntry[];
  let Refusal!: typeof import('@/platform/refusal').Refusal;
  const sent: KeptEntry[] = [];
  jest.isolateModules(() => {
    // Has to come before `./log` is required, which reads the flag while loading to decide whether
    // to listen for uncaught errors.
    jest.doMock('@/platform/buildSettings', () => ({ isFDroidBuild }));
    const { reporting } = require('@/platform/reporting');
    reporting.setSink((entry: KeptEntry) => sent.push(entry));
    latest = reporting.latest;
    log = require('./log');
    // Taken from the same isolated registry as the log module. A class imported at the top would
    // be another one, and `instanceof` would fail for it.
    ({ Refusal } = require('@/platform/refusal'));
  });
  return { ...log, sent, latest, Refusal };
}

function useEverything(log: Log) {
  log.logError(new Error('boom'));
  log.logEvent(log.events.ROOM_JOIN);
  log.setCurrentScreen('RoomView');
}

const kinds = (entries: readonly KeptEntry[]) => entries.map((entry) => entry.kind);

it('sends nothing before the choice of the user is known, then what waited', () => {
  const log = start();
  useEverything(log);
  expect(log.sent).toEqual([]);
  log.analytics().setAnalyticsCollectionEnabled(true);
  expect(kinds(log.sent)).toEqual(['error', 'event', 'screen']);
});

// The three early reports wait. The refusal runs them, but event and screen check the choice only
// then and drop out, so just the error is sent. The second round adds one more error, sent at
// once.
it('never sends events that were refused before, though crash reports are allowed', () => {
  const log = start();
  useEverything(log);
  log.analytics().setAnalyticsCollectionEnabled(false);
  useEverything(log);
  expect(kinds(log.sent)).toEqual(['error', 'error']);
});

// The refused report isn't queued for later: clearing the callbacks lets the second error out, but
// the first is never sent afterwards.
it('keeps refused crash reports on the device, until they are allowed again', () => {
  const log = start();
  log.loggerConfig.registerBeforeSendCallback(() => false);
  log.analytics().setAnalyticsCollectionEnabled(false);
  log.logError(new Error('first'));
  expect(log.sent).toEqual([]);
  expect(log.latest()).toMatchObject([{ message: 'first' }]);
  log.loggerConfig.clearBeforeSendCallbacks();
  log.logError(new Error('second'));
  expect(log.sent).toMatchObject([{ message: 'second' }]);
});

it('reports errors only, and no cancelled requests', () => {
  const log = start();
  ['text', { message: 'record' }, undefined, new Error('Aborted')].forEach(log.logError);
  log.logEvent(log.findEvent('SE_GO_NOWHERE'));
  expect(log.latest()).toEqual([]);
});

// Only a status of 500 or more counts as a fault, so a refusal without a status is left out like
// 429. `showErrors` receives just what passes the same filter.
it("reports what a server could not do, not what it won't", () => {
  const log = start();
  const refusals = [undefined, 200, 400, 429, 500].map(
    (status) => new log.Refusal({ status, data: {} }, `${status}`),
  );
  const shown: Error[] = [];
  log.showErrors((error) => shown.push(error));
  refusals.forEach(log.logError);
  expect(log.latest()).toMatchObject([{ message: '500' }]);
  expect(shown).toEqual([refusals.at(-1)]);
});

it('adds the version of the server selected last', () => {
  const log = start();
  log.logError(new Error('before'));
  log.logServerVersion('3.13.0');
  log.logError(new Error('after'));
  expect(log.latest()).toMatchObject([{ details: {} }, { details: { serverVersion: '3.13.0' } }]);
});

it('does nothing in a build without these services', () => {
  const log = start(true);
  log.analytics().setAnalyticsCollectionEnabled(true);
  useEverything(log);
  expect(log.latest()).toEqual([]);
});

it('survives a sink that fails', () => {
  const log = start();
  log.analytics().setAnalyticsCollectionEnabled(true);
  // The sink looks up `push` at each call, so replacing it on the shared array makes every later
  // send throw.
  log.sent.push = () => {
    throw new Error('offline');
  };
  expect(() => useEverything(log)).not.toThrow();
});

// `constructor` is inherited by plain objects, so a bare lookup in a table would find a function
// instead of nothing.
it.each([
  ['NP_EMAILNOTIFICATIONS', 'np_email_notifications'],
  ['NP_EMAILNOTIFICATIONS_F', 'np_email_notifications_f'],
  ['ROOM_SEND_MESSAGE', 'room_send_message'],
  ['constructor', undefined],
])('knows the event %s as %s', (name, value) => expect(start().findEvent(name)).toBe(value));
