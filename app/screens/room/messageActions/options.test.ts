/*
 * Checks which options the sheet offers for a message, and in which order, by comparing their
 * title keys. Each case changes a base situation, in which someone else wrote a message a minute
 * ago and the server has neither settings nor rights to give. The second table looks at Delete
 * alone and at its time limit. The clock is frozen, so ages come out exact.
 */
import { findMessageOptions } from './options';
import { findMarks, type Situation } from './situation';

const NOW = new Date('2024-05-06T07:08:09Z');
/**
 * The moment that lies so long before NOW: before(4, 59) is 299 seconds earlier.
 */
const before = (minutes: number, seconds = 0) => new Date(NOW.getTime() - (minutes * 60 + seconds) * 1000);

const me = { _id: 'me', username: 'me' };
const someone = { _id: 'other', username: 'other' };

const situation = {
  message: { id: 'message', u: someone, ts: before(1) },
  room: { rid: 'room' },
  user: { id: 'me' },
  isReadOnly: false,
  settings: {},
  granted: {},
} as unknown as Situation;

/**
 * A change replaces whole top-level fields, so a case that passes a message must give all of it.
 * The marks are worked out after the merge, as the titles of Star, Pin and Translate depend on
 * them.
 */
const offered = (change: object) => {
  const given = { ...situation, ...change } as Situation;
  const changed = { ...given, marks: findMarks(given.message, given.room) };
  return findMessageOptions(changed).map(({ title }) => title(changed));
};

// canDelete reads Date.now(), which must agree with NOW for the ages to hold.
beforeAll(() => jest.useFakeTimers({ now: NOW }));
afterAll(() => jest.useRealTimers());

/**
 * Offered without regard to rights, settings or read-only state, except for private answers.
 * Mark_unread stands between the second and third of these, so lists that contain it are written
 * out in full.
 */
const ALWAYS = ['Permalink', 'Start_a_Discussion', 'Copy', 'Report'];
const settings = {
  Message_AllowStarring: true,
  Message_AllowPinning: true,
  Message_Read_Receipt_Store_Users: true,
};
const own = { id: 'message', u: me, ts: before(1) };
const marked = { ...own, u: someone, starred: true, pinned: true };
/**
 * With the room in inChinese this counts as translated, so the title becomes View_Original.
 */
const translated = { ...marked, autoTranslate: true, translations: [{ language: 'zh', value: '早' }] };
const inChinese = { autoTranslate: true, autoTranslateLanguage: 'zh' };
const all = { 'delete-message': true, 'force-delete-message': true, 'pin-message': true };

// The lists are compared in order, so moving an option in OPTIONS breaks these cases. Without an
// author there is no Mark_unread and no Translate, even where the room translates. The read-only
// case grants every right and still gets no Delete. The private answer is offered Delete in a
// read-only room, because local options are taken there without asking isOffered.
it.each([
  {
    name: "someone else's message",
    change: {},
    titles: ['Reply_in_Thread', 'Quote', 'Permalink', 'Start_a_Discussion', 'Mark_unread', 'Copy', 'Report'],
  },
  {
    name: 'a message without an author',
    change: { message: { ...own, u: undefined }, room: { autoTranslate: true } },
    titles: ['Reply_in_Thread', 'Quote', ...ALWAYS],
  },
  { name: 'a read-only room', change: { message: own, isReadOnly: true, granted: all }, titles: ALWAYS },
  { name: 'a room that is only looked into', change: { message: own, isPreview: true }, titles: ALWAYS },
  {
    name: 'all that the server allows',
    change: { room: { autoTranslate: true }, settings, granted: all },
    titles: [
      'Reply_in_Thread',
      'Quote',
      'Permalink',
      'Start_a_Discussion',
      'Mark_unread',
      'Copy',
      'Star',
      'Pin',
      'Read_Receipt',
      'Translate',
      'Report',
      'Delete',
    ],
  },
  {
    name: 'what has been done before',
    change: { message: translated, room: inChinese, settings, granted: { 'pin-message': true } },
    titles: [
      'Reply_in_Thread',
      'Quote',
      'Permalink',
      'Start_a_Discussion',
      'Mark_unread',
      'Copy',
      'Unstar',
      'Unpin',
      'Read_Receipt',
      'View_Original',
      'Report',
    ],
  },
  {
    name: 'what an app said to this user alone',
    change: { message: { ...own, u: { _id: 'message' } }, settings, isReadOnly: true },
    titles: ['Copy', 'Delete'],
  },
  {
    name: 'pinning without the right',
    change: { message: own, settings: { Message_AllowPinning: true } },
    titles: ['Reply_in_Thread', 'Quote', ...ALWAYS],
  },
])('$name offers $titles', ({ change, titles }) => expect(offered(change)).toEqual(titles));

const limit = { Message_AllowDeleting: true, Message_AllowDeleting_BlockDeleteInMinutes: 5 };
/**
 * A limit of 0 means none, so even an old message can be deleted.
 */
const unlimited = { Message_AllowDeleting: true, Message_AllowDeleting_BlockDeleteInMinutes: 0 };
/**
 * Exactly at the limit: five full minutes are not less than 5, so it is too late. One second
 * younger, 4 minutes 59 rounds down to 4 and passes.
 */
const old = { ...own, ts: before(5) };

// The right to delete lifts the need to be the author but not the time limit. The right to force
// lifts both, yet not the rule about the head of an open thread. Without a time the age can't be
// told, and a limit then refuses.
it.each([
  { name: 'in time', change: { message: { ...own, ts: before(4, 59) }, settings: limit }, can: true },
  { name: 'too late', change: { message: old, settings: limit }, can: false },
  { name: 'of unknown age', change: { message: { ...own, ts: undefined }, settings: limit }, can: false },
  { name: 'without a limit', change: { message: old, settings: unlimited }, can: true },
  { name: 'where nobody deletes', change: { message: own }, can: false },
  { name: 'of someone else', change: { settings: unlimited }, can: false },
  { name: 'with the right', change: { settings: limit, granted: { 'delete-message': true } }, can: true },
  {
    name: 'with the right, too late',
    change: { message: old, settings: limit, granted: { 'delete-message': true } },
    can: false,
  },
  {
    name: 'by force',
    change: { message: old, settings: limit, granted: { 'force-delete-message': true } },
    can: true,
  },
  {
    name: 'by force, as the head of the open thread',
    change: { message: old, tmid: 'message', granted: { 'force-delete-message': true } },
    can: false,
  },
])('a message $name can be deleted: $can', ({ change, can }) =>
  expect(offered(change).includes('Delete')).toBe(can),
);
