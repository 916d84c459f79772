/*
 * Checks how useMessages behaves when jumps overlap and when the hidden types change. Two messages
 * of one room are stored once and shared by both tests, which open the hook on its newest stretch
 * before they jump. The query for the older edge is wrapped in a mock, so that one jump can be
 * held back while another overtakes it.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { getDatabase, prepareCreate, saveBatch } from '@/database';

import { findOlderEdge } from './messageQueries';
import { useMessages } from './useMessages';

// The wrapper calls the actual query unless a test queues an answer, so the other calls still read
// the database.
jest.mock('./messageQueries', () => {
  const actual = jest.requireActual('./messageQueries');
  return { ...actual, findOlderEdge: jest.fn(actual.findOlderEdge) };
});

const database = getDatabase('http://jumps');
const table = database.get('messages');

beforeAll(() =>
  saveBatch(database, () =>
    ['first', 'second'].map((id, index) =>
      prepareCreate(table, id, (row) => {
        row.subscription.id = 'room';
        row.ts = new Date(index + 1);
        row.t = id === 'second' ? 'uj' : null;
      }),
    ),
  ),
);

async function open() {
  const hook = renderHook(
    (hiddenTypes: string[]) => useMessages({ database }, { rid: 'room', hiddenTypes, withReplies: false }),
    { initialProps: [] },
  );
  await waitFor(() => expect(hook.result.current.rows).toHaveLength(2));
  return hook;
}

test('of two jumps the later one counts, also when the earlier one is found last', async () => {
  const { result } = await open();
  const [first, second] = result.current.rows!;
  let answer = (_edge: number) => {};
  // The next call alone gets this open promise, and that call is made by the jump to the first
  // message. The second jump queries as usual and finishes earlier.
  jest.mocked(findOlderEdge).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const late = result.current.showAround(first!);
  await act(() => result.current.showAround(second!));
  expect(result.current.stretch.target).toBe('second');
  // The held jump now goes on, but its number is lower than the hook's counter, so its range is
  // dropped.
  await act(async () => {
    answer(0);
    await late;
  });
  expect(result.current.stretch.target).toBe('second');
});

test('whoever was led to a message stays there when the room hides other kinds of messages', async () => {
  const { result, rerender } = await open();
  await act(() => result.current.showAround(result.current.rows![0]!));
  await waitFor(() => expect(result.current.rows).toHaveLength(2));
  const { number } = result.current.stretch;
  // The rid stays the same, so the hook queries the same stretch again instead of opening at the
  // newest messages.
  rerender(['uj']);
  // No moment without rows, in which the list would begin anew.
  expect(result.current.rows).toHaveLength(2);
  await waitFor(() => expect(result.current.rows).toHaveLength(1));
  expect(result.current.stretch).toMatchObject({ number, target: 'first' });
});
