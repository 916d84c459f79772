/*
 * Checks what composeMessage makes of a reply: a quote with a link, a mention of the author, or a
 * thread's ID. The write helper supplies one message, room and user, and each test changes only
 * what it is about. The last test needs a database and a context, since the author's present name
 * comes from there.
 */
import { assignFields, getDatabase, prepareCreate, saveBatch } from '@/database';
import { setContext } from '@/sync/context';
import { followPerson } from '@/sync/people/people';

import { type Reply, composeMessage } from './composeMessage';

const server = 'https://chat.example';
/**
 * Ends in a space, and composeMessage puts another before the text, so a quote without a mention
 * has two spaces before 'hi'.
 */
const link = `[ ](${server}/channel/dev?msg=m1) `;

/**
 * changes is spread last and wins over the defaults, even over the reply built from author and
 * withMention.
 */
const write = (author: string, withMention: boolean, changes = {}) => {
  const message = { id: 'm1', msg: '', ts: new Date(), u: { _id: author, username: author }, tmid: null };
  const reply: Reply = { message, withMention };
  const room = { rid: 'r1', t: 'c', name: 'dev' };
  return composeMessage({
    text: 'hi',
    tshow: true,
    reply,
    room,
    userId: 'me',
    server,
    threadsEnabled: true,
    ...changes,
  });
};

it('quotes with a link, and names the author only of a reply that finds no thread', () => {
  expect(write('second', false)).toEqual({ text: `${link} hi`, tshow: true });
  expect(write('second', true, { threadsEnabled: false })).toEqual({
    text: `${link}@second  hi`,
    tshow: true,
  });
  expect(write('me', true, { threadsEnabled: false })).toEqual({ text: `${link} hi`, tshow: true });
});

// The message has an ID of its own, 'm2', but its tmid goes first.
it('answers a thread’s reply in that thread', () => {
  const message = { id: 'm2', msg: '', ts: new Date(), u: undefined, tmid: 'head' };
  expect(write('second', true, { reply: { message, withMention: true } })).toMatchObject({ tmid: 'head' });
});

it('names the author as they are called now', async () => {
  const context = { server, database: getDatabase(server) } as never;
  setContext(context);
  await saveBatch(getDatabase(server), () => [
    prepareCreate(getDatabase(server).get('users'), 'second', (row) =>
      assignFields(row, { username: 'renamed' }),
    ),
  ]);
  // Waits until the person has been read; before that, the new name could not be relied on in the
  // next line.
  await new Promise<void>((resolve) => followPerson(context, 'second', resolve));
  expect(write('second', true, { threadsEnabled: false }).text).toBe(`${link}@renamed  hi`);
  // The context is shared by the whole module, so it is taken away again.
  setContext(undefined);
});
