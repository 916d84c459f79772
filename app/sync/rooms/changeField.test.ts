/*
 * Runs changeAtOnce and saveTranslation against a server whose answers the tests give by hand. A
 * call to it leaves a function in `answers`; a test waits with `asked` until the call has gone
 * out, brings news with `tell`, and then settles the call by its index. What is tested is mostly
 * the order of these three, so moving a step changes the case. `context`, `room` and `answers` are
 * shared and set anew before every test.
 */
import { getDatabase, saveBatch, type SubscriptionRecord } from '@/database';
import { endTimers } from '@/lib/testTimers';
import { store } from '@/store';
import { connectSuccess } from '@/store/actions/connect';

import { type ServerContext, setContext } from '../context';
import { changeAtOnce } from './changeField';
import { getHeardRooms } from './heardRooms';
import { saveTranslation } from './saveTranslation';
import { storeRooms } from './storeRooms';

const NOW = '2021-03-04T05:06:07.000Z';

let servers = 0;
let context: ServerContext;
let room: SubscriptionRecord;
/** Ends the calls on their way, in the order in which they came. */
let answers: ((isAgreed: boolean) => void)[];

/**
 * A refusal rejects, as a failed request would. changeAtOnce catches that and goes on with
 * `isAgreed` false, so its own promise still resolves.
 */
const call = () =>
  new Promise<boolean>((resolve, reject) => {
    answers.push((isAgreed) => (isAgreed ? resolve(true) : reject(new Error('refused'))));
  });
const news = (fields: object) => ({
  _id: 's1',
  rid: 'r1',
  t: 'c',
  ts: NOW,
  hideUnreadStatus: false,
  ...fields,
});
/**
 * Fields that aren't given come with their values from `news`. So `tell({ unread: 1 })` also says
 * that hideUnreadStatus is false, which makes it news from before a switch to true.
 */
const tell = (fields: object) =>
  storeRooms(context, { subscriptions: [news(fields)], rooms: [] }, { openRooms: [], isLive: true });
const hide = (value: boolean) =>
  changeAtOnce(context, room, { field: 'hideUnreadStatus', value, event: 'NP_HIDEUNREADSTATUS', ask: call });
/**
 * The call isn't there as soon as `hide` returns: changeAtOnce stores the value first and asks
 * then. If a call never comes, this goes on until the test times out.
 */
const asked = async (count: number) => {
  while (answers.length < count) await new Promise((resolve) => setTimeout(resolve, 5));
};

beforeEach(async () => {
  const server = `http://fields-${servers++}`;
  answers = [];
  const client = { saveAutoTranslate: jest.fn(call), serverTime: Date.now };
  context = { server, database: getDatabase(server), client } as unknown as ServerContext;
  setContext(context);
  // Creates the row that the next line reads. It is the only one in this database, hence `[0]`.
  await tell({});
  room = (await context.database.get('subscriptions').query().fetch())[0]!;
});

afterAll(endTimers);

test('a switch stays where the user has put it until the server has answered', async () => {
  const changing = hide(true);
  await asked(1);
  await tell({ unread: 1 });
  expect(room).toMatchObject({ unread: 1, hideUnreadStatus: true });
  // Heard, and not stored yet.
  getHeardRooms(context).note((heard) => heard.addSubscription(news({ hideUnreadStatus: true })));
  // Once the answer is in, changeAtOnce has the heard rooms stored before it looks whether the
  // change is confirmed, so what was noted above counts for that.
  answers[0]!(true);
  expect(await changing).toBe(true);
  expect(room.hideUnreadStatus).toBe(true);
});

test('news from before a change turn no switch back, during the call or after it', async () => {
  const shown: unknown[] = [];
  const watching = room.observe().subscribe(() => void shown.push(room.hideUnreadStatus));
  const changing = hide(true);
  await asked(1);
  await tell({ unread: 1 });
  answers[0]!(true);
  // Long enough for changeAtOnce to begin its wait for news of the change, and far below the 2000
  // ms after which that ends. So the old news on the next line comes after the agreement, and the
  // news after it confirms the change.
  await new Promise((resolve) => setTimeout(resolve, 50));
  await tell({ unread: 2 });
  await tell({ unread: 2, hideUnreadStatus: true });
  await changing;
  watching.unsubscribe();
  // The first value shown is the one from before the change, false by right. From then on a single
  // false would be a switch that jumps back under the finger.
  expect(shown.slice(1)).not.toContain(false);
  expect(room.hideUnreadStatus).toBe(true);
});

test('what another device has chosen since holds', async () => {
  const changing = hide(true);
  await asked(1);
  // The first news is of this change itself, the second of the other device's. The agreement that
  // follows is older than both and must not bring true back.
  await tell({ hideUnreadStatus: true });
  await tell({ hideUnreadStatus: false });
  answers[0]!(true);
  await changing;
  expect(room.hideUnreadStatus).toBe(false);
});

// With no news the last accepted value is still false, and the field returns to it. With news of
// true that became the accepted value, and the field keeps it. The result is false in both cases,
// since it only says whether the server agreed.
test.each([
  { what: 'nothing', told: undefined, stays: false },
  { what: 'that it has changed, and only the answer is lost', told: true, stays: true },
])('without an agreement a field has what the server has, which told $what', async ({ told, stays }) => {
  const changing = hide(true);
  await asked(1);
  if (told !== undefined) await tell({ hideUnreadStatus: told });
  answers[0]!(false);
  expect(await changing).toBe(false);
  expect(room.hideUnreadStatus).toBe(stays);
});

test.each(['before', 'after'])(
  'a change of which the answer is lost holds once it is heard of %s that, though another page has stored it',
  async (when) => {
    const changing = hide(true);
    await asked(1);
    const change = { hideUnreadStatus: true, _updatedAt: NOW };
    const stored = { hideUnreadStatus: true, ownChangedAt: new Date(NOW) };
    // Writes to the row past changeAtOnce, as another page would. The stored time equals
    // `_updatedAt` of the news, so the news is no newer than the row and still has to count.
    await saveBatch(context.database, () => [room.prepareUpdate((row) => Object.assign(row, stored))]);
    if (when === 'before') await tell(change);
    answers[0]!(false);
    await changing;
    if (when === 'after') await tell(change);
    expect(room.hideUnreadStatus).toBe(true);
  },
);

test('a refusal that comes after a switch of server is undone all the same', async () => {
  const changing = hide(true);
  await asked(1);
  // changeAtOnce keeps to the context it was given, so the undoing goes to the database of the
  // former server.
  setContext({ ...context, server: 'http://another' });
  answers[0]!(false);
  await changing;
  expect(room.hideUnreadStatus).toBe(false);
});

test('of two quick changes the last one counts, whichever is refused', async () => {
  // The second call goes out only after the first is answered. The first agreement makes true the
  // accepted value but isn't shown, as a later choice is pending. When that one is refused, the
  // field falls back to the accepted true, not to the false it began with.
  const changes = [hide(true), hide(false)];
  await asked(1);
  answers[0]!(true);
  await asked(2);
  expect(room.hideUnreadStatus).toBe(false);
  answers[1]!(false);
  expect(await Promise.all(changes)).toEqual([true, false]);
  expect(room.hideUnreadStatus).toBe(true);
});

test('a language holds once the server has agreed, the last one chosen last, and gives way to newer news', async () => {
  store.dispatch(connectSuccess());
  const choose = (autoTranslateLanguage: string) => saveTranslation(context, 'r1', { autoTranslateLanguage });
  const choices = [choose('de'), choose('fr')];
  await asked(1);
  // Gives the second call time to go out if it didn't wait for its turn. Unlike a switch, the
  // language doesn't change before the server agrees.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect([answers.length, room.autoTranslateLanguage]).toEqual([1, '']);
  answers[0]!(true);
  await asked(2);
  expect(room.autoTranslateLanguage).toBe('de');
  answers[1]!(true);
  await Promise.all(choices);
  expect(room.autoTranslateLanguage).toBe('fr');

  // News that comes while the call is under way is newer than the change, so 'es' outlasts the
  // agreement to 'en'.
  const late = choose('en');
  await asked(3);
  await tell({ autoTranslateLanguage: 'es' });
  answers[2]!(true);
  await late;
  expect(room.autoTranslateLanguage).toBe('es');
});
