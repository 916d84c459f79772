import { act, renderHook, waitFor } from '@testing-library/react-native';

import { getDatabase, prepareCreate, saveBatch } from '@/database';

import { findOlderEdge } from './messageQueries';
import { useMessages } from './useMessages';

jest.mock('./messageQueries', () => {
  const actual = jest.requireActual('./messageQueries');
  return { ...actual, findOlderEdge: jest.fn(actual.findOlderEdge) };
});

const database = getDatabase('http://jumps');
const table = database.get('messages');

test('of two jumps the later one counts, also when the earlier one is found last', async () => {
  await saveBatch(database, () =>
    ['first', 'second'].map((id, index) =>
      prepareCreate(table, id, (row) => {
        row.subscription.id = 'room';
        row.ts = new Date(index + 1);
      }),
    ),
  );
  const { result } = renderHook(() =>
    useMessages({ database }, { rid: 'room', hiddenTypes: [], withReplies: false }),
  );
  await waitFor(() => expect(result.current.rows).toHaveLength(2));

  const [first, second] = result.current.rows!;
  let answer = (_edge: number) => {};
  jest.mocked(findOlderEdge).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const late = result.current.showAround(first!);
  await act(() => result.current.showAround(second!));
  expect(result.current.stretch.target).toBe('second');
  await act(async () => {
    answer(0);
    await late;
  });
  expect(result.current.stretch.target).toBe('second');
});
