/*
 * Exercises the functions that work out what a device knows of a room's messages; they take plain
 * values and give results, so no server or database is needed. One table hands planMarkers stored
 * markers and a loaded stretch, another runs a row of happenings through follow, passing each
 * standing on to the next call. The limits of hasAllMessages and inStepAfterUnread are checked
 * with single dates. Times are small numbers of milliseconds, so each gap can be read off its row.
 */
import {
  follow,
  hasAllMessages,
  type Happening,
  inStepAfterUnread,
  planMarkers,
  type Standing,
} from './roomKnowledge';

const marker = (t: string, time: number) => ({ t, ts: new Date(time) });
const older = (time: number) => marker('load_more', time);
const newer = (time: number) => marker('load_next_chunk', time);
/**
 * As `to` it means the stretch reaches the present, as `-END` in `from` that the server has
 * nothing older. Either way planMarkers reports nothing missing at that end, whatever markers
 * there are.
 */
const END = Infinity;

// Stored markers, the stretch that was loaded, and what is left to do: closed markers by their times, then the gaps at
// either end.
test.each([
  ['the first page of a room', [], { from: 50, to: END }, false, [], true, false],
  ['all of a short room', [], { from: -END, to: END }, false, [], false, false],
  ['the page below the first', [older(49)], { from: 20, to: 50 }, true, [49], true, false],
  ['the last page', [older(49)], { from: -END, to: 50 }, true, [49], false, false],
  ['around an old message', [older(49)], { from: 10, to: 20 }, true, [], true, true],
  ['around the oldest message', [older(49)], { from: -END, to: 20 }, true, [], false, true],
  ['around a message that is known', [older(49)], { from: 60, to: 70 }, true, [], false, false],
  [
    'up to what is known',
    [older(9), newer(21), older(49)],
    { from: 20, to: 55 },
    true,
    [21, 49],
    false,
    false,
  ],
  ['not yet up to it', [older(9), newer(21), older(49)], { from: 20, to: 40 }, true, [21], false, true],
  [
    'down to what is known',
    [older(9), newer(21), older(49)],
    { from: 15, to: 50 },
    true,
    [21, 49],
    false,
    false,
  ],
  [
    'past what is known',
    [older(9), newer(21), older(49)],
    { from: 5, to: 50 },
    true,
    [9, 21, 49],
    true,
    false,
  ],
  [
    'down to an old part without an end',
    [newer(21), older(49)],
    { from: 15, to: 50 },
    true,
    [21, 49],
    false,
    false,
  ],
  [
    'newest page of a room long unseen',
    [older(9), newer(21), older(49)],
    { from: 90, to: END },
    false,
    [49],
    true,
    false,
  ],
])('%s', (_name, markers, stretch, isCurrent, closed, isOlderMissing, isNewerMissing) => {
  const plan = planMarkers(markers, stretch, isCurrent);
  // Sorted, because markers dropped from an outdated topmost part come before those inside the
  // stretch. In the room long unseen, 49 is dropped that way, while 21 stays and leaves the
  // stretch from 90 with a gap below it.
  const times = plan.closed.map(({ ts }) => ts.getTime()).sort((a, b) => a - b);
  expect({ ...plan, closed: times }).toEqual({ closed, isOlderMissing, isNewerMissing });
});

// What happens to an open room, and what is done each time.
test.each<[string, Happening[], (string | undefined)[]]>([
  ['a room is opened, and hears news', ['asked', 'loaded', 'heard'], ['load', undefined, 'read']],
  [
    'news comes while messages are missing',
    ['asked', 'loaded', 'cut off', 'reconnected', 'refused', 'heard', 'asked', 'loaded'],
    ['load', undefined, undefined, 'load', undefined, undefined, 'load', 'read'],
  ],
  [
    'an answer comes from before the cut',
    ['asked', 'cut off', 'loaded', 'heard'],
    ['load', undefined, undefined, undefined],
  ],
  [
    'news can’t be stored',
    ['asked', 'loaded', 'lost', 'asked', 'loaded'],
    ['load', undefined, 'load later', 'load', 'read'],
  ],
])('%s', (_name, happenings, expected) => {
  let standing: Standing = { state: 'behind', hasNews: false };
  const done = happenings.map((happening) => {
    // `next` is only advice for this one happening; the rest is the standing that the following
    // call starts from. So an answer after 'cut off' finds 'behind', not 'loading', and can't make
    // the room whole.
    const { next, ...then } = follow(standing, happening);
    standing = then;
    return next;
  });
  expect(done).toEqual(expected);
});

// The rows at 11,000 and 11,001 pin the overlap to one second after `lastOpen`. Without a latest
// message the time is NaN, and a comparison with that is false.
test.each([
  ['a latest message from before it was last in step', 10_000, 9000, true],
  ['one of that very moment, which is asked for again', 10_000, 11_000, true],
  ['a later one, which others may have come with', 10_000, 11_001, false],
  ['none, of which nobody knows', 10_000, undefined, false],
  ['never having been loaded', null, 9000, false],
])('tells by %s whether a room may lack messages', (_, lastOpen, latest, expected) => {
  const ts = latest && new Date(latest).toISOString();
  const room = { lastOpen: lastOpen === null ? null : new Date(lastOpen), lastMessage: { ts } };
  expect(hasAllMessages(room)).toBe(expected);
});

test('a message marked as unread never hides what was missed before it', () => {
  const [early, late] = [new Date(1), new Date(2)];
  expect(inStepAfterUnread(late, early)).toBe(early);
  expect(inStepAfterUnread(early, late)).toBe(early);
  // A room whose newest messages were never loaded must not get a date from this, or it would pass
  // for known.
  expect(inStepAfterUnread(null, late)).toBeNull();
});
