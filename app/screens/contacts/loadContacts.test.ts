/*
 * Checks how loadContacts titles conversations, with a stubbed client that serves fixed rooms and
 * with the user `me`, account `demo`, in the shared store.
 */
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import type { ServerContext } from '@/sync/context';

import { loadContacts } from './loadContacts';

const room = (_id: string, uids: string[], usernames: string[]) => ({ _id, t: 'd', uids, usernames });
/**
 * In `left` and `fewer` the id `gone` has no entry in `users`, so the accounts come from the
 * room's usernames instead. `self` and `odd` leave nobody else to talk to and must drop out of the
 * result.
 */
const rooms = [
  room('two', ['me', 'li'], ['demo', 'lilei']),
  room('many', ['li', 'me', 'han'], ['lilei', 'demo', 'hanmei']),
  room('left', ['gone', 'me'], ['former', 'demo']),
  room('fewer', ['li', 'gone', 'me'], ['former', 'lilei', 'demo']),
  room('self', ['me'], ['demo']),
  { _id: 'odd', t: 'd' },
];
const users = [
  { _id: 'li', name: '李雷', username: 'lilei' },
  { _id: 'han', name: '韩梅', username: 'hanmei' },
];

const load = async (getUserInfoByIds: () => Promise<unknown>) => {
  store.dispatch(setUser({ id: 'me', username: 'demo', token: 't' }));
  const client = { getUserRooms: async () => ({ rooms, total: 5 }), getUserInfoByIds };
  const { contacts } = await loadContacts({ client } as unknown as ServerContext, 'users');
  return contacts.map(({ rid, title }) => [rid, title]);
};

it('names everybody whom a message would reach', async () => {
  expect(await load(async () => users)).toEqual([
    ['two', '李雷'],
    ['many', '李雷、韩梅'],
    ['left', 'former'],
    ['fewer', 'former、李雷'],
  ]);
});

// The rejection is caught inside loadContacts, so the contacts still come, with account names as
// titles.
it('lists people by their accounts where their names could not be fetched', async () => {
  expect(await load(() => Promise.reject(new Error('网络异常')))).toEqual([
    ['two', 'lilei'],
    ['many', 'lilei、hanmei'],
    ['left', 'former'],
    ['fewer', 'former、lilei'],
  ]);
});
