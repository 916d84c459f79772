/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, start, stop } from '../test-client';

// The server is started anew for each test and stopped after it.
beforeEach(() => start());
afterEach(stop);

/**
 * The id comes from a seed built here, not from the running server, so both have to give the room
 * the same id.
 */
const rid = findSeed('demo')().rooms.named('李女士')?._id ?? '';

const method = (as: string, name: string, ...params: unknown[]) =>
  act(as, `method livechat:${name}`, params as never);
const queue = async (as: string) => (await act(as, 'GET livechat/inquiries.queued', {})).inquiries;
const read = (as: string) => act(as, 'GET channels.history', { roomId: rid });

it('shows visitors who wait to agents, and a taken conversation to its own agent only', async () => {
  await expect(read('demo')).rejects.toThrow('error-room-not-found');
  await expect(queue('demo')).rejects.toThrow();
  expect((await read('yezi')).messages).toHaveLength(1);
  expect(await queue('weichen')).toHaveLength(2);

  // Its id is used again after the return, so returnAsInquiry has to bring the inquiry back under
  // the same one.
  const inquiry = (await queue('agent')).find((each: { rid: string }) => each.rid === rid);
  await method('agent', 'takeInquiry', inquiry._id);
  // The same read passed for yezi before the taking.
  await expect(read('yezi')).rejects.toThrow('error-room-not-found');
  await expect(method('yezi', 'takeInquiry', inquiry._id)).rejects.toThrow('已经有人接待');
  await expect(method('yezi', 'closeRoom', rid, '')).rejects.toThrow('error-room-not-found');

  await method('agent', 'returnAsInquiry', rid);
  await method('yezi', 'takeInquiry', inquiry._id);
  await method('yezi', 'closeRoom', rid, '');
  // Counted for agent, while the 2 above was counted for weichen.
  expect(await queue('agent')).toHaveLength(2);
});
