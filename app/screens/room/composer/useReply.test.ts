/*
 * Follows one reply through four mountings of the hook over a shared database, where each step
 * builds on the records the last one left. The rule it expects: a reply comes back after leaving
 * while its room holds draft text, and once the hook has been opened without any, later text does
 * not revive it.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { endTimers } from '@/lib/testTimers';
import type { ServerContext } from '@/sync/context';

import type { Reply } from './composeMessage';
import { useReply } from './useReply';

const database = getDatabase('https://chat.example');
const context = { server: 'https://chat.example', database } as ServerContext;
const place = { rid: 'room' };
const message = { id: 'asked', msg: '几点开会？' } as Reply['message'];

async function writeDraft(draftMessage: string | null) {
  const room = await database.get('subscriptions').find(place.rid);
  await saveBatch(database, () => [room.prepareUpdate((row) => void (row.draftMessage = draftMessage))]);
}

const open = (begun?: Reply) => renderHook(() => useReply(context, place, begun));

/** Longer than it takes to look a reply up. */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 200)));

afterAll(endTimers);

test('a half-written answer stays one over leaving, and nothing else becomes one', async () => {
  await saveBatch(database, () => [
    prepareCreate(database.get('subscriptions'), place.rid, (row) => Object.assign(row, { t: 'c' })),
    prepareCreate(database.get('messages'), message.id, (row) => Object.assign(row, { msg: message.msg })),
  ]);
  const first = open();
  act(() => first.result.current[1]({ message, withMention: true }));
  // Written before unmounting, so the room holds text when the hook goes away.
  await writeDraft('三点');
  first.unmount();

  const second = open();
  await waitFor(() => expect(second.result.current[0]).toMatchObject({ message, withMention: true }));
  await writeDraft(null);
  second.unmount();

  const third = open();
  // Undefined may also be the value before a look-up ends, so checking at once would prove
  // nothing.
  await settle();
  expect(third.result.current[0]).toBeUndefined();
  third.unmount();
  // New text in the same room, with no reply chosen since the first mounting.
  await writeDraft('别的事');

  const fourth = open();
  await settle();
  expect(fourth.result.current[0]).toBeUndefined();
});
