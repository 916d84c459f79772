import { createPages } from './pages';

type Item = { _id: string };
type Answer = { items: Item[]; total: number };

const range = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => ({ _id: `${from + index}` }));
const settle = () => new Promise(setImmediate);

/** Answers each request when the test says so. */
function open(size = 15) {
  const requests: { offset: number; count: number; answer(answer: Answer): void; refuse(): void }[] = [];
  const pages = createPages<Item>(
    (offset, count) =>
      new Promise((answer, reject) =>
        requests.push({ offset, count, answer, refuse: () => reject({ status: 500 }) }),
      ),
    size,
  );
  return { pages, requests };
}

it('asks for one page after the other, and no further than the end', async () => {
  const { pages, requests } = open();
  for (const [from, to] of [
    [0, 15],
    [15, 30],
    [30, 40],
  ] as const) {
    if (from) pages.loadMore();
    else pages.begin();
    pages.loadMore();
    requests.at(-1)?.answer({ items: range(from, to), total: 40 });
    await settle();
  }
  pages.loadMore();
  expect(requests.map(({ offset }) => offset)).toEqual([0, 15, 30]);
  expect(pages.getState()).toMatchObject({ items: range(0, 40), isComplete: true, isLoading: false });
});

it('leaves out what is no record', async () => {
  const { pages, requests } = open();
  pages.begin();
  requests[0]?.answer({ items: [...range(0, 2), null as never, {} as never], total: 4 });
  await settle();
  expect(pages.getState()).toMatchObject({ items: range(0, 2), isComplete: true, error: undefined });
});

it('keeps what is shown when a page fails, and tries it again', async () => {
  const { pages, requests } = open();
  pages.begin();
  requests[0]?.answer({ items: range(0, 15), total: 20 });
  await settle();
  pages.loadMore();
  requests[1]?.refuse();
  await settle();
  expect(pages.getState()).toMatchObject({ items: range(0, 15), error: { status: 500 }, isLoading: false });
  pages.loadMore();
  requests[2]?.answer({ items: range(14, 20), total: 20 });
  await settle();
  expect(pages.getState().items).toEqual(range(0, 20));
});

it('shows the newest answer where the list is loaded anew, as far as it was asked for', async () => {
  const { pages, requests } = open(2);
  pages.begin();
  requests[0]?.answer({ items: range(0, 2), total: 9 });
  await settle();
  pages.loadMore();
  requests[1]?.answer({ items: range(2, 4), total: 9 });
  await settle();
  pages.loadMore();
  pages.reload();
  expect(requests[3]).toMatchObject({ offset: 0, count: 6 });
  requests[3]?.answer({ items: range(5, 9), total: 4 });
  requests[2]?.answer({ items: range(4, 6), total: 9 });
  await settle();
  expect(pages.getState()).toMatchObject({ items: range(5, 9), isComplete: true });
});

it('misses nothing where items leave the list', async () => {
  const { pages, requests } = open(2);
  pages.begin();
  requests[0]?.answer({ items: range(0, 2), total: 4 });
  await settle();
  pages.loadMore();
  pages.change((items) => items.slice(1));
  // Cut before the item had left.
  requests[1]?.answer({ items: range(3, 4), total: 3 });
  expect(requests[2]).toMatchObject({ offset: 1 });
  requests[2]?.answer({ items: range(2, 3), total: 3 });
  await settle();
  expect(pages.getState().items).toEqual(range(1, 3));

  pages.change(() => []);
  requests[3]?.answer({ items: range(3, 4), total: 1 });
  await settle();
  expect(pages.getState()).toMatchObject({ items: range(3, 4), isComplete: true });
});

it('complains of what the user asked for, and not of what it tries again by itself', async () => {
  const { pages, requests } = open();
  const refuseNext = async () => {
    requests.at(-1)!.refuse();
    await settle();
    return pages.getState();
  };
  pages.begin();
  expect((await refuseNext()).complaint).toBeTruthy();
  pages.retryUnasked();
  expect(await refuseNext()).toMatchObject({ complaint: undefined, error: { status: 500 } });
  pages.loadMore();
  expect((await refuseNext()).complaint).toBeTruthy();
});
