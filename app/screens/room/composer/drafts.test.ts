/*
 * Plays out how drafts behave when several pages have the same room or thread open. Each page made
 * by openPage has its own keeper and its own field, and they meet only in the shared database. A
 * test writes, leaves, reads and sends in a set order, then opens a fresh page to see what was
 * really stored. Every step is awaited, because the outcome depends on which text was stored
 * first.
 */
import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { endTimers } from '@/lib/testTimers';
import type { ServerContext } from '@/sync/context';
import { sendMessage } from '@/sync/messages/sendMessage';

import { keepDraft, type Place, ReturnedTexts } from './drafts';

const server = 'https://chat.example';
const database = getDatabase(server);

afterAll(endTimers);

/** A page with the place open, as its field shows it. */
async function openPage(place: Place) {
  const client = { onStreamData() {} };
  const context = { server, database, client } as unknown as ServerContext;
  const keeper = keepDraft(context, place);
  let field = await keeper.load();
  const write = (text: string) => {
    field = text;
    keeper.note(text);
  };
  // These stand for what a user does; each works on the field of this page alone.
  return {
    write,
    /** The user turns away from the page. */
    async leave() {
      keeper.flush();
      // Writers of the database run one after another, so this empty one ends only when those
      // queued before it are done.
      await database.write(async () => {});
    },
    /** The user turns to it again. */
    async read() {
      // A change is taken over only if the field still holds the text it starts from; anything
      // else in the field is left alone.
      const change = await keeper.findChange();
      if (change?.from === field) write(change.to);
      return field;
    },
    // The field is emptied before the message goes out, and leave then flushes that empty text.
    // Only a room's message is sent with endsDraft; in a thread the emptied field has to do.
    async send() {
      const msg = field;
      write('');
      // It goes no further than the database: nobody is logged in.
      void sendMessage(context, { rid: place.rid, msg, endsDraft: !place.tmid }).catch(() => {});
      await this.leave();
    },
  };
}

/**
 * Counts rooms and threads alike. The database lasts through all the tests, so a reused ID would
 * bring in another test's draft.
 */
let made = 0;
async function makeRoom(): Promise<Place> {
  const rid = `room${++made}`;
  await saveBatch(database, () => [
    prepareCreate(database.get('subscriptions'), rid, (room) => Object.assign(room, { rid, t: 'c' })),
  ]);
  return { rid };
}

test('what was still being stored as it was sent stands nowhere, though its page ends at once', async () => {
  const place = await makeRoom();
  const context = { server, database, client: { onStreamData() {} } } as unknown as ServerContext;
  const keeper = keepDraft(context, place);
  await keeper.load();
  // Each round first waits for the writes of the one before. The second text is flushed with no
  // wait after it, so the send below can overtake its storing.
  for (const text of ['开头', '开头和结尾']) {
    await database.write(async () => {});
    keeper.note(text);
    keeper.flush();
  }
  // As long as the draft takes to be read before it is changed.
  await database.get('subscriptions').query().unsafeFetchRaw();
  void sendMessage(context, { ...place, msg: '开头和结尾', endsDraft: true }).catch(() => {});
  await database.write(async () => {});
  expect(await (await openPage(place)).read()).toBe('');
});

// Both kinds of place go through the same tests, as a room's draft and a thread's have to behave
// alike.
describe.each([
  ['room', makeRoom],
  ['thread', async () => ({ rid: 'room', tmid: `head${++made}` })],
])('of two pages with one %s', (_, makePlace) => {
  // Both pages open before anything is written. The second stores 'o' and sends 'ok', which must
  // clear only its own text and not the first page's.
  test('one sends a short text, and the long one in the other stays', async () => {
    const place = await makePlace();
    const [first, second] = [await openPage(place), await openPage(place)];
    first.write('一段很长的文字');
    await first.leave();
    second.write('o');
    await second.leave();
    second.write('ok');
    await second.send();
    expect(await first.read()).toBe('一段很长的文字');
    await first.leave();
    expect(await (await openPage(place)).read()).toBe('一段很长的文字');
  });

  // Here the second page opens after '开头' was stored and goes on from it. The two therefore share
  // one text, and sending it empties the first page as well.
  test('one finishes and sends what the other had begun, and it stands in neither', async () => {
    const place = await makePlace();
    const first = await openPage(place);
    first.write('开头');
    await first.leave();
    const second = await openPage(place);
    expect(await second.read()).toBe('开头');
    second.write('开头\n结尾');
    await second.leave();
    expect(await first.read()).toBe('开头\n结尾');
    await first.leave();
    await second.send();
    expect(await first.read()).toBe('');
    await first.leave();
    expect(await (await openPage(place)).read()).toBe('');
  });

  // The second page takes over '一段很长' and is left without typing. Its flush comes after the first
  // page has stored a longer text, and must not put the older one back.
  test('one is still typed in while the other shows what it had a moment ago, and that stands nowhere', async () => {
    const place = await makePlace();
    const first = await openPage(place);
    first.write('一段');
    await first.leave();
    const second = await openPage(place);
    first.write('一段很长');
    await first.leave();
    expect(await second.read()).toBe('一段很长');
    first.write('一段很长的文字');
    await first.leave();
    await second.leave();
    expect(await (await openPage(place)).read()).toBe('一段很长的文字');
  });

  // The texts were begun apart, so neither replaces the other: they are joined by a line break, in
  // the order they were stored. Sending the joined text clears both.
  test('both are closed, and whoever comes next finds both texts', async () => {
    const place = await makePlace();
    const [first, second] = [await openPage(place), await openPage(place)];
    first.write('长的');
    await first.leave();
    second.write('短的');
    await second.leave();
    const third = await openPage(place);
    expect(await third.read()).toBe('长的\n短的');
    await third.send();
    expect(await (await openPage(place)).read()).toBe('');
  });
});

// Each add puts its text on a line above what is shown: 'next' becomes '/invite\nnext', then
// '/invite\n/invite\nnext'. One remove takes away one of these lines and leaves the equal one.
it('takes only one of two equal texts out again', () => {
  const returned = new ReturnedTexts();
  const shown = ['/invite', '/invite'].reduce((shown, text) => returned.add(text, shown), 'next');
  expect(shown).toBe('/invite\n/invite\nnext');
  expect(returned.remove('/invite', shown)).toBe('/invite\nnext');
});
