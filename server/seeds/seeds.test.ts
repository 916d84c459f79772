/** @jest-environment node */
import type { Workspace } from '../workspace/workspace';
import { findSeed } from '.';

/**
 * Sees the seed as the account "demo" does: one item for each of its subscriptions, so rooms
 * without it stay out.
 */
const demoRooms = ({ rooms, users, messages }: Workspace) =>
  rooms.subscriptionsOf(users.named('demo')?._id ?? '').map((subscription) => ({
    subscription,
    room: rooms.get(subscription.rid),
    messages: messages.inRoom(subscription.rid),
  }));

afterEach(() => jest.useRealTimers());

// The hours lie around the nine that scripts count back to find "today": from 09:01 that is 00:01
// the same day, from 03:30 it is 18:30 the day before.
it.each(['00:03', '03:30', '09:01', '23:58'])('tells the past in order, started at %s', (time) => {
  jest.useFakeTimers({ now: new Date(`2026-03-02T${time}:00`) });
  for (const { messages } of demoRooms(findSeed('demo')())) {
    const times = messages.map(({ ts }) => ts.getTime());
    // Sorting changes an array in place, so a copy is sorted; otherwise the list would be compared
    // with itself.
    expect(times).toEqual([...times].sort((a, b) => a - b));
    expect(times.at(-1) ?? 0).toBeLessThanOrEqual(Date.now());
  }
});

it('lists the rooms in the same order at any time of day', () => {
  // An empty room gives 0, which the filter below takes as false, so only rooms with messages are
  // ordered.
  const latest = ({ messages }: { messages: { ts: Date }[] }) => messages.at(-1)?.ts.getTime() ?? 0;
  const order = (time: string) => {
    jest.useFakeTimers({ now: new Date(`2026-03-02T${time}:00`) });
    return demoRooms(findSeed('demo')())
      .filter(latest)
      .sort((a, b) => latest(b) - latest(a))
      .map(({ subscription }) => subscription._id);
  };
  const atNoon = order('12:00');
  for (const time of ['00:03', '03:30', '08:59', '21:00', '23:58']) expect(order(time)).toEqual(atNoon);
});

it('gives everything the same id at every start', () => {
  const ids = () =>
    demoRooms(findSeed('demo')()).map(({ subscription, messages }) => [
      subscription._id,
      subscription.rid,
      ...messages.map(({ _id }) => _id),
    ]);
  const first = ids();
  // Five hours later the times differ, so an id derived from a time would show here.
  jest.useFakeTimers({ now: Date.now() + 5 * 60 * 60 * 1000 });
  expect(ids()).toEqual(first);
  // A set drops duplicates; equal sizes mean that no id occurs twice, even between rooms,
  // subscriptions and messages.
  expect(new Set(first.flat()).size).toBe(first.flat().length);
});

it('holds a lively company', () => {
  const rooms = demoRooms(findSeed('demo')());
  const lengths = rooms.map(({ messages }) => messages.length);
  expect(lengths).toEqual(expect.arrayContaining([0, 120, 3000]));

  const launch = rooms.find(({ room }) => room?.name === 'mist-launch');
  expect(launch?.subscription).toMatchObject({ unread: 3, userMentions: 1, alert: true });
  const thread = launch?.messages.find(({ tcount }) => tcount);
  expect(thread).toMatchObject({ tcount: 4, tlm: expect.any(Date), replies: expect.any(Array) });
  const discussion = launch?.messages.find(({ drid }) => drid);
  expect(rooms.find(({ room }) => room?._id === discussion?.drid)?.messages).toHaveLength(
    discussion?.dcount ?? 0,
  );
});
