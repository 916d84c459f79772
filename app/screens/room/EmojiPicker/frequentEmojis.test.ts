import { getDatabase } from '@/database';
import type { ServerContext } from '@/sync/context';

import { countUse, loadFrequentEmojis } from './frequentEmojis';

it('counts every use, also quick ones, and puts the most used first', async () => {
  const context = { database: getDatabase('https://a.example') } as Partial<ServerContext> as ServerContext;
  const stamp = { content: 'shoudao', isCustom: true, extension: 'svg' };
  const grin = { content: 'grinning', isCustom: false };
  await Promise.all([stamp, grin, grin, stamp, grin].map((emoji) => countUse(context, emoji)));
  expect(await loadFrequentEmojis(context)).toEqual([grin, stamp]);
});
