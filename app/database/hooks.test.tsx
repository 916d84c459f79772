/*
 * Runs the hooks against a real database object, writing through `saveBatch` or `database.write`
 * and looking at what the next drawings return. `renderList` collects the output of every drawing,
 * so the tests can check the states in between as well as the last one. The tests share one
 * database, and keep apart by using room and message ids of their own.
 */
import { Q } from '@nozbe/watermelondb';
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { sqliteDriver } from '@/platform/sqlite/driver';

import { getDatabase } from './DatabaseManager';
import { useQuery, useRecord } from './hooks';
import { assignFields, prepareCreate, saveBatch } from './writing';

const database = getDatabase('https://a.example');
const messages = database.get('messages');
const store = (id: string, rid: string) =>
  saveBatch(database, () => [
    prepareCreate(messages, id, (message) => {
      assignFields(message, { msg: id });
      message.subscription.id = rid;
    }),
  ]);

/** What a list of a room's newest messages shows, drawing by drawing. */
function renderList(first: { rid: string; count: number }) {
  // An entry is undefined while `rows` is, but an empty string once a query has found nothing.
  const drawn: (string | undefined)[] = [];
  const hook = renderHook(
    ({ rid, count }: typeof first) => {
      const query = messages.query(Q.where('rid', rid), Q.sortBy('msg'), Q.take(count));
      drawn.push(
        useQuery(query, { columns: ['msg'] })
          .rows?.map(({ msg }) => msg)
          .join(),
      );
    },
    { initialProps: first },
  );
  return { ...hook, drawn };
}

it('follows a query, and never shows one room’s messages as another’s', async () => {
  for (const id of ['a1', 'a2', 'a3']) await store(id, 'a');
  await store('b1', 'b');
  const { drawn, rerender, unmount } = renderList({ rid: 'a', count: 2 });
  await waitFor(() => expect(drawn.at(-1)).toBe('a1,a2'));

  // A list that grows keeps what it has until there is more.
  drawn.length = 0;
  rerender({ rid: 'a', count: 3 });
  await waitFor(() => expect(drawn.at(-1)).toBe('a1,a2,a3'));
  // Only the count differs, not the conditions, so the two former rows stand until three are read.
  expect(new Set(drawn)).toEqual(new Set(['a1,a2', 'a1,a2,a3']));

  // Emptied in place, since the hook goes on pushing into this same array.
  drawn.length = 0;
  rerender({ rid: 'b', count: 3 });
  await waitFor(() => expect(drawn.at(-1)).toBe('b1'));
  // Another `rid` changes the conditions: the rows of room a are dropped at once, and undefined is
  // drawn until b1 is there.
  expect(new Set(drawn)).toEqual(new Set([undefined, 'b1']));

  await act(() => store('b2', 'b'));
  await waitFor(() => expect(drawn.at(-1)).toBe('b1,b2'));
  const edited = await messages.find('b2');
  await act(async () => {
    // The message stays second in order, so only the `msg` in `columns` makes this change count.
    await database.write(() => edited.update((message) => (message.msg = 'b3')));
  });
  await waitFor(() => expect(drawn.at(-1)).toBe('b1,b3'));
  unmount();
});

it('draws a record anew when it changes', async () => {
  await store('c1', 'c');
  const record = await messages.find('c1');
  // The record remains the same object, so it is its version number that causes the new drawing.
  const { result } = renderHook(() => useRecord(record).msg);
  await act(async () => {
    await database.write(() => record.update((message) => (message.msg = 'edited')));
  });
  expect(result.current).toBe('edited');
});

it('draws a record anew that changes as it is stored', async () => {
  const record = prepareCreate(messages, 'c2', (message) => (message.msg = 'new'));
  const { result } = renderHook(() => useRecord(record).msg);
  await act(() => saveBatch(database, () => [record.prepareUpdate((message) => (message.msg = 'stored'))]));
  expect(result.current).toBe('stored');
});

it('tells that a database can’t be opened, and tries again later', async () => {
  const broken = getDatabase('https://broken.example').get('messages');
  const opening = jest.spyOn(sqliteDriver, 'open').mockRejectedValue(new Error('no room left'));
  const { result } = renderHook(() => useQuery(broken.query()));
  expect(result.current).toEqual({});
  await waitFor(() => expect(result.current.error?.message).toBe('no room left'));
  opening.mockRestore();
  // The failed opening isn't kept: the same collection can be read once the driver works again.
  expect(await broken.query().fetch()).toEqual([]);
});
