/** @jest-environment node */
import type { Workspace } from '../workspace/workspace';
import { findSeed } from '.';

const demoRooms = ({ rooms, users, messages }: Workspace) =>
  rooms.subscriptionsOf(users.named('demo')?._id ?? '').map((subscription) => ({
    subscription,
    room: rooms.get(subscription.rid),
    messages: messages.inRoom(subscription.rid),
  }));

afterEach(() => jest.useRealTimers());

it.each(['00:03', '03:30', '09:01', '23:58'])('tells the past in order, started at %s', (time) => {
  jest.useFakeTimers({ now: new Date(`2026-03-02T${time}:00`) });
  for (const { messages } of demoRooms(findSeed('demo')())) {
    const times = messages.map(({ ts }) => ts.getTime());
    expect(times).toEqual([...times].sort((a, b) => a - b));
    expect(times.at(-1) ?? 0).toBeLessThanOrEqual(Date.now());
  }
});

it('gives everything the same id at every start', () => {
  const ids = () =>
    demoRooms(findSeed('demo')()).map(({ subscription, messages }) => [
      subscription._id,
      subscription.rid,
      ...messages.map(({ _id }) => _id),
    ]);
  const first = ids();
  jest.useFakeTimers({ now: Date.now() + 5 * 60 * 60 * 1000 });
  expect(ids()).toEqual(first);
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
