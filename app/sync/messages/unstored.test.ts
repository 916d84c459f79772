/*
 * Checks that notes are kept apart by server even where one address begins with the whole of
 * another. An in-memory map stands in for the platform's store and finds by prefix, which is what
 * could mix them up.
 */
import type { ServerContext } from '../context';
import { findUnstored, forgetUnstored, noteUnstored } from './unstored';

const mockKept = new Map<string, string>();
jest.mock('@/platform/instantStore', () => ({
  instantStore: {
    set: (key: string, value: string) => mockKept.set(key, value),
    remove: (key: string) => mockKept.delete(key),
    find: (prefix: string) =>
      [...mockKept].filter(([key]) => key.startsWith(prefix)).map(([key, value]) => ({ key, value })),
  },
}));

const contextOf = (server: string) => ({ server, database: { person: 'u1' } }) as ServerContext;

test("a server's notes go without those of one whose address goes on where its own ends", () => {
  const [team, second] = [contextOf('https://team'), contextOf('https://team-2.example')];
  noteUnstored(team, 'message-a', 'to the first');
  noteUnstored(second, 'message-b', 'to the second');
  expect(findUnstored(team, '')).toEqual(['to the first']);
  forgetUnstored(team.server);
  expect(findUnstored(team, '')).toEqual([]);
  expect(findUnstored(second, 'message-')).toEqual(['to the second']);
});
