/*
 * Checks that columns with odd JSON in them come out of the records in the shape that their types
 * promise. Most cases put raw text into a row and read it back through the field, so that the
 * reading alone is tested; the room's name goes in by its setter.
 */
import type { Collection, Model } from '@nozbe/watermelondb';

import { getDatabase, type MessageRecord, prepareCreate } from '..';

const database = getDatabase('https://odd.example');

/** A record whose columns hold these values from before. */
const stored = <R extends Model>(table: Collection<R>, columns: object) =>
  prepareCreate(table, 'odd', (row) => {
    // Goes past the field's own setter, whose reader would drop the wrong parts before they were
    // stored.
    for (const [column, value] of Object.entries(columns)) row._setRaw(column, JSON.stringify(value));
  });

const author = { _id: '1', username: 'li' };

// A wrong part goes alone, but an element without a part it needs goes whole, such as `:a:`, which
// has no usernames. The first colour has 204 characters, over the limit of 40, and the second 39.
it.each<[keyof MessageRecord, unknown, unknown]>([
  ['attachments', 'none', undefined],
  ['attachments', [null, 'text', { text: '好', color: 5 }], [{ text: '好', color: '5' }]],
  [
    'attachments',
    [{ color: `rgb(${'1'.repeat(200)}` }, { color: 'rgba(255, 255, 255, 0.5019607843137255)' }],
    [{}, { color: 'rgba(255, 255, 255, 0.5019607843137255)' }],
  ],
  ['attachments', [{ fields: [null, { title: {}, value: 3 }] }], [{ fields: [{ value: '3' }] }]],
  ['attachments', [{ ts: 'soon', attachments: [{ text: {} }] }], [{ attachments: [{}] }]],
  ['attachments', [{ text: '好', unknown: [1] }], [{ text: '好', unknown: [1] }]],
  ['attachments', [{ title: '年报\u202efdp.exe' }], [{ title: '年报fdp.exe' }]],
  ['u', { ...author, name: {} }, author],
  [
    'reactions',
    [{ emoji: ':a:' }, { emoji: ':b:', usernames: ['li', null] }],
    [{ emoji: ':b:', usernames: ['li'] }],
  ],
  ['urls', [null, { title: 'no address' }, { url: '/a', image: [] }], [{ url: '/a' }]],
])('of a message, %s reads only what can be drawn (%#)', (column, value, expected) => {
  expect(stored(database.get('messages'), { [column]: value })[column]).toEqual(expected);
});

// Bare text is no record, so nothing is read from it; a wrong `msg` or `u` takes only itself away.
it.each([
  ['text', undefined],
  [{ msg: { a: 1 }, u: author }, { u: author }],
  [{ msg: '好', u: 'li' }, { msg: '好' }],
])('a last message %j reads %j', (value, expected) => {
  expect(stored(database.get('subscriptions'), { last_message: value }).lastMessage).toEqual(expected);
});

it('a room is called what its letters say, whatever marks are among them', () => {
  const room = prepareCreate(database.get('subscriptions'), 'named', (row) => {
    row.fname = '\u200fأحمد \u202etxt.exe\u2069';
  });
  expect(room.fname).toBe('أحمد txt.exe');
});
