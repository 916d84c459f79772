/** @jest-environment node */
import { getDatabase, prepareCreate, saveBatch } from '@/database';
import { files } from '@/platform/files';
import { instantStore } from '@/platform/instantStore';
import { shareBridge } from '@/platform/shareBridge';

import type { ServerContext } from '../context';
import { noteInstantly } from '../messages/instantNotes';
import { removeLeftFiles } from '.';

// Empty at first: the test puts in `removeLeft`, the only method that `removeLeftFiles` calls on
// it.
jest.mock('@/platform/files', () => ({ files: {} }));

/** Another server's address, where nobody is logged in any more. */
const SERVERS = ['https://a.example', 'https://b.example'];

test('what any server has a row or note of, or a share window will show, is no left file; a later release knows more', async () => {
  const notes: { key: string; value: string }[] = [];
  // What `noteInstantly` writes and what is later searched for by prefix meet in this one array.
  instantStore.set = (key, value) => void notes.push({ key, value });
  instantStore.find = (prefix) => notes.filter(({ key }) => key.startsWith(prefix));
  shareBridge.forgetOld = async () => {};
  shareBridge.findFiles = async () => ['kept/shared/0'];
  let used: string[] = [];
  // Removes nothing, but asks for the used paths as the platform would, and keeps them for the
  // comparison.
  files.removeLeft = async (findUsed) => void (used = await findUsed());

  for (const server of SERVERS) {
    const database = getDatabase(server);
    // The id of an upload's row is the path of its file, which is why ids alone are fetched.
    const row = () => prepareCreate(database.get('uploads'), `kept/${server}`, () => {});
    await saveBatch(database, () => [row()]);
  }
  const database = getDatabase(SERVERS[0]!);
  await database.nameOwner('me');
  database.openFor('me');
  const context = { server: SERVERS[0]!, database } as ServerContext;
  noteInstantly(context, 'file-kept/noted', { rid: 'r1', file: { path: 'kept/noted' } });
  // A note without a file must add no path to the list.
  noteInstantly(context, 'message-m1', { _id: 'm1', msg: 'hi' });

  await removeLeftFiles();
  expect(used.sort()).toEqual([
    'kept/https://a.example',
    'kept/https://b.example',
    'kept/noted',
    'kept/shared/0',
  ]);

  // Raises the version that SQLite keeps with the database, as a later release would. The list of
  // used files then can't be told, and the rejection has to reach the caller instead of a list
  // that lacks some.
  const sqls = [['pragma user_version = 99', []]];
  await database.write(() => database.adapter.unsafeExecute({ sqls } as never));
  await expect(removeLeftFiles()).rejects.toThrow();
});
