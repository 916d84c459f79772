/*
 * Checks that `watchFile` passes on the errors of a sound file and turns to `onLost` once its
 * tables are gone.
 */
import { watchFile } from './damage';
import { sqliteDriver } from './node/driver';

test('only an open file that is no database any more is given up', async () => {
  const file = await sqliteDriver.open('lost.db');
  await file.batch([['create table notes (text)', [[]]]]);
  const onLost = jest.fn(() => Promise.reject(new Error('lost')));
  const { run, batch } = watchFile(file, onLost);

  await expect(run('select * from others')).rejects.toThrow('no such table: others');
  await expect(batch([['insert into notes values (1, 2)', [[]]]])).rejects.toThrow('2 values');
  expect(onLost).not.toHaveBeenCalled();
  // What stands in the place of a removed file is empty.
  await file.run('drop table notes');
  // With its only table dropped, `sqlite_master` counts 0, so the missing table now means a lost
  // file.
  await expect(batch([['insert into notes values (1)', [[]]]])).rejects.toThrow('lost');
});
