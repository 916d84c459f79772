/** @jest-environment node */
import { act, calm, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { prepareCreate, saveBatch, type ThreadRecord } from '@/database';
import { store } from '@/store';
import { selectServerRequest } from '@/store/actions/server';

import { getContext } from '../context';
import { fetchSingleMessage, getThreadById, getThreadName, toldTitle } from './lookups';

test('the title of a thread is fetched once and kept', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  const { database } = context;
  const reply = prepareCreate(database.get('messages'), 'reply', () => {});
  await saveBatch(database, () => [reply]);
  // The title expected below comes from the attachment.
  const head = { _id: 'head', rid: 'room', msg: '', ts: new Date(), attachments: [{ title: '图纸.pdf' }] };
  const reactions = { ':ok:': { usernames: ['demo'] } };
  await disturb(url, {
    call: 'GET chat.getMessage',
    body: { success: true, message: { ...head, reactions } },
  });
  // Neither a thread nor a message `head` is stored yet, so this call fetches it, writes the title
  // into the reply and stores the thread.
  expect(await getThreadName(context, 'room', 'head', 'reply')).toBe('图纸.pdf');
  expect(reply.tmsg).toBe('图纸.pdf');
  const thread = (await getThreadById(context, 'head')) as ThreadRecord;
  expect(thread.subscription.id).toBe('room');
  // The server's map by emoji becomes a list whose ids join message and emoji: `head` and `:ok:`
  // give `head:ok:`.
  expect(thread.reactions).toEqual([{ _id: 'head:ok:', emoji: ':ok:', usernames: ['demo'] }]);

  // No reply `unknown` is stored, so there is nothing to update, and the title comes from the
  // stored thread without a second fetch.
  expect(await getThreadName(context, 'room', 'head', 'unknown')).toBe('图纸.pdf');
  expect(await getCalls(url, 'GET chat.getMessage')).toHaveLength(1);
  // A 500 is not among the statuses `isMissing` accepts, so the error is logged, no title is
  // answered and the reply keeps its old one.
  await disturb(url, { call: 'GET chat.getMessage', status: 500 });
  expect(await getThreadName(context, 'room', 'nowhere', 'reply')).toBeUndefined();
  expect(reply.tmsg).toBe('图纸.pdf');
  // Now the server itself answers that it has no such message. The reply then keeps
  // `TITLE_OF_REMOVED`, which `toldTitle` puts into words.
  expect(await getThreadName(context, 'room', 'nowhere', 'reply')).toBe('消息已移除');
  expect(toldTitle(reply)).toBe('消息已移除');

  // A reply that names a thread of another room belongs to none.
  expect(await getThreadName(context, 'elsewhere', 'head', 'unknown')).toBe('讨论串');
});

test('a message asked for right after the start comes once the user is logged in again', async () => {
  const [url, elsewhere] = [await openTestServer(), await openTestServer()];
  await logIn(url);
  const { room } = await act<{ room: { _id: string } }>(url, 'admin', 'POST im.create', { username: 'demo' });
  const { message } = await act<{ message: { _id: string } }>(url, 'admin', 'POST chat.sendMessage', {
    message: { rid: room._id, msg: '在吗' },
  });
  // Moves the app to another workspace, so that selecting `url` below has to log in there anew.
  await logIn(elsewhere);

  await disturb(url, { call: 'POST login', delay: 60_000 });
  store.dispatch(selectServerRequest(url));
  // The stretch in which the user's token is already known but the server hasn't confirmed the
  // login.
  const isOnItsWay = () => {
    const { user, isAuthenticated } = store.getState().login;
    return user.token && !isAuthenticated;
  };
  await until(() => getContext()?.server === url && isOnItsWay());
  // Not awaited yet: `awaitLogin` holds the request until the login is through, and that is
  // delayed until `calm`.
  const asked = fetchSingleMessage(getContext()!, message._id);
  await calm(url);
  expect(await asked).toMatchObject({ msg: '在吗' });
});
