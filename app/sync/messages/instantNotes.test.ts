/*
 * Shows that notes stay apart by server even where one server's key prefix begins another's. A map
 * replaces the platform's store, so the real key building and filtering run on plain strings.
 */
import type { ServerContext } from '../context';
import { findNotes, forgetNotes, noteInstantly } from './instantNotes';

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
  // The second key begins with the first server's whole prefix, dash included, so the store's
  // search hits both and only the `server` inside each note tells them apart.
  const [team, second] = [contextOf('https://team'), contextOf('https://team-2.example')];
  noteInstantly(team, 'message-a', 'to the first');
  noteInstantly(second, 'message-b', 'to the second');
  expect(findNotes(team, '')).toEqual(['to the first']);
  forgetNotes(team.server);
  expect(findNotes(team, '')).toEqual([]);
  expect(findNotes(second, 'message-')).toEqual(['to the second']);
});
