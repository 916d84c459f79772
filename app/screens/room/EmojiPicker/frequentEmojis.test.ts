/*
 * Checks the counting and the listing against a real collection. Five uses start together, three
 * of one emoji and two of the other, so a lost update would spoil the counts. The custom one is
 * listed only once its name is stored in custom_emojis.
 */
import { getDatabase, prepareCreate, saveBatch } from '@/database';
import type { ServerContext } from '@/sync/context';

import { countUse, loadFrequentEmojis } from './frequentEmojis';

it('counts every use, also quick ones, and puts the most used first that the server still has', async () => {
  const database = getDatabase('https://a.example');
  const context = { database } as Partial<ServerContext> as ServerContext;
  const stamp = { content: 'shoudao', isCustom: true, extension: 'svg' };
  const grin = { content: 'grinning', isCustom: false };
  await Promise.all([stamp, grin, grin, stamp, grin].map((emoji) => countUse(context, emoji)));
  expect(await loadFrequentEmojis(context)).toEqual([grin]);
  const record = prepareCreate(database.get('custom_emojis'), '1', (row) => void (row.name = 'shoudao'));
  await saveBatch(database, () => [record]);
  expect(await loadFrequentEmojis(context)).toEqual([grin, stamp]);
});
