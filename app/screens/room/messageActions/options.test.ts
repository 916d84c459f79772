import { findMessageOptions, type Situation } from './options';

const someone = { _id: 'other', username: 'other' };
const writable = {
  message: { id: 'message', u: someone },
  room: { rid: 'room' },
  user: { id: 'me' },
  isReadOnly: false,
  settings: {},
  granted: {},
} as unknown as Situation;

it.each([
  { name: 'a writable room', change: {}, titles: ['Reply_in_Thread', 'Quote'] },
  { name: 'a thread', change: { tmid: 'message' }, titles: ['Reply_in_Thread', 'Quote'] },
  { name: 'a read-only room', change: { isReadOnly: true }, titles: [] },
])('$name offers $titles', ({ change, titles }) => {
  const situation = { ...writable, ...change };
  expect(findMessageOptions(situation).map(({ title }) => title(situation))).toEqual(titles);
});

it('tells an answer in the thread from a quote', () => {
  const replyInit = jest.fn();
  findMessageOptions(writable).forEach(({ run }) => run(writable, { replyInit }));
  expect(replyInit.mock.calls).toEqual([
    [writable.message, true],
    [writable.message, false],
  ]);
});
