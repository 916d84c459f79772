/** @jest-environment node */
import { act, getCalls, logIn, openTestServer, turn, until } from '../testSession';

import { store } from '@/store';

import type { ServerContext } from '../context';
import { findPresent, followPerson } from '../people/people';
import { findConversation } from './findConversation';

type Person = { _id: string; username: string; name: string };

const findPerson = async (url: string, username: string) =>
  (await act<{ user: Person }>(url, 'admin', 'GET users.info', { username })).user;

const rename = (url: string, from: string, data: Partial<Person>) =>
  act(url, from, 'POST users.updateOwnBasicInfo', { data });

/**
 * A name is freed before it is given away, and each call acts under the name held at that moment.
 * For 'second' and 'agent': 'second' becomes 'meanwhile', 'agent' becomes 'second', and
 * 'meanwhile' becomes 'agent', so the last call must act as 'meanwhile'.
 */
async function swap(url: string, one: string, other: string) {
  await rename(url, one, { username: 'meanwhile' });
  await rename(url, other, { username: one });
  await rename(url, 'meanwhile', { username: other });
}

/**
 * Looks up by id and compares with the name given, so a test can wait for a rename by passing the
 * person with the new name.
 */
const isKnown = (context: ServerContext, { _id, username }: Person) =>
  findPresent({ _id, username: '' }, context).username === username;

/**
 * Asks the server who belongs to the room and leaves out the user logged in here, so for a direct
 * conversation only the partner's id remains.
 */
const partnersOf = async (url: string, rid: string) => {
  const { room } = await act<{ room: { uids: string[] } }>(url, 'demo', 'GET rooms.info', { roomId: rid });
  return room.uids.filter((uid) => uid !== store.getState().login.user.id);
};

/** Two colleagues whose old messages are on screen. */
async function open() {
  const url = await openTestServer();
  const context = await logIn(url);
  const [one, other] = [await findPerson(url, 'second'), await findPerson(url, 'agent')];
  for (const { _id } of [one, other]) followPerson(context, _id, () => {});
  await until(() => isKnown(context, one) && isKnown(context, other));
  return { url, context, one, other };
}

test('after two have swapped their user names, each is still reached from their old messages', async () => {
  const { url, context, one, other } = await open();
  // A rename before the stream subscriptions have reached the server could go untold, and the
  // waits below would not end.
  await until(async () => (await getCalls(url, 'sub stream-notify-logged')).length === 4);
  await swap(url, 'second', 'agent');
  await until(() => isKnown(context, { ...one, username: 'agent' }));
  await until(() => isKnown(context, { ...other, username: 'second' }));

  // `one` still carries 'second', which by now is the other's name. Only a lookup by id reaches
  // the right person.
  const { rid } = await findConversation(context, one);
  expect(await partnersOf(url, rid!)).toEqual([one._id]);
  // The new room has to be stored before the server goes down: the second lookup then finds its
  // row and returns before anything is asked of the server.
  await until(async () => (await context.database.get('subscriptions').query().fetchIds()).includes(rid!));
  await turn(url, 'down');
  expect(await findConversation(context, one)).toMatchObject({ rid });
});

test('names that change while nobody is told are asked for with the next session', async () => {
  const { url, context, one, other } = await open();
  await turn(url, 'down');
  await until(() => !store.getState().meteor.connected);
  await swap(url, 'second', 'agent');
  // After the swap 'agent' is the first person, so the new display name is expected with the id of
  // `one`.
  await rename(url, 'agent', { name: '新名字' });
  await turn(url, 'restore');
  await until(() => isKnown(context, { ...other, username: 'second' }));
  expect(findPresent(one, context)).toEqual({ _id: one._id, username: 'agent', name: '新名字' });
  const { rid } = await findConversation(context, other);
  expect(await partnersOf(url, rid!)).toEqual([other._id]);
});
