/*
 * Checks which messages begin a group and which replies name their thread. The cases start from a
 * pair that would be grouped and change one circumstance, so that nothing else can explain the
 * result.
 */
import { MessageStatus } from '@/lib/messageStatus';

import { type Grouped, opensThread, startsGroup } from './grouping';

/**
 * Without a zone the time is read as local, just as days are compared, so midnight falls in the
 * same place on every device.
 */
const at = (time: string) => new Date(`2026-05-04T${time}`);

const above: Grouped = {
  id: 'above',
  ts: at('10:00:00'),
  u: { _id: '1', username: 'second' },
  status: MessageStatus.SENT,
  groupable: null,
};
/**
 * A gap of 59 seconds is just within the period of 60. At 10:01:00 it is 60,000 ms, which already
 * counts as over.
 */
const next = (change: Partial<Grouped>): Grouped => ({ ...above, id: 'next', ts: at('10:00:59'), ...change });
const RULES = { groupingPeriod: 60 };

test('a message soon after one of the same author goes on from it', () => {
  expect(startsGroup(next({}), above, RULES)).toBe(false);
});

test.each<[string, Partial<Grouped>, Partial<Grouped>?, object?]>([
  ['the period is over', { ts: at('10:01:00') }],
  ['someone else wrote', { u: { _id: '2', username: 'demo' } }],
  ['it failed', { status: MessageStatus.ERROR }],
  ['the one above failed', {}, { status: MessageStatus.ERROR }],
  ['it is to stand alone', { groupable: false }],
  ['the one above is to stand alone', {}, { groupable: false }],
  ['it belongs to a thread', { tmid: 'thread' }],
  ['a day has begun', { ts: new Date('2026-05-05T00:00:10') }, { ts: new Date('2026-05-04T23:59:50') }],
  ['the room is for announcements', {}, {}, { broadcast: true }],
  ['there is no period', {}, {}, { groupingPeriod: undefined }],
  ['nobody is known to have written it', { u: undefined }],
])('a group starts when %s', (_case, change, changeAbove = {}, rules = {}) => {
  // Spreading copies undefined too, so a rule given as undefined does replace the 60.
  expect(startsGroup(next(change), { ...above, ...changeAbove }, { ...RULES, ...rules })).toBe(true);
});

test('a reply names its thread unless the row above shows it', () => {
  const reply = next({ tmid: 'head' });
  expect(opensThread(reply, above)).toBe(true);
  expect(opensThread(reply, { ...above, id: 'head' })).toBe(false);
  expect(opensThread(reply, { ...above, tmid: 'head' })).toBe(false);
});
