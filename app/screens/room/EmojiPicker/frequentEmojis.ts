import { Q } from '@nozbe/watermelondb';

import { findRecord, prepareCreate, saveBatch } from '@/database';
import { inOrder } from '@/platform/inOrder';
import type { ServerContext } from '@/sync/context';

/** An emoji to choose: a general one by its short name, or a picture of the server's. */
export type EmojiChoice = { content: string; isCustom: boolean; extension?: string };

const frequentEmojis = ({ database }: ServerContext) => database.get('frequently_used_emojis');

/** What the user has picked so far, the most used first, without the pictures that the server has no more. */
export async function loadFrequentEmojis(context: ServerContext): Promise<EmojiChoice[]> {
  const rows = await frequentEmojis(context).query().fetch();
  const pictures = rows.filter(({ isCustom }) => isCustom).map(({ id }) => id);
  // The store may not have them yet.
  const stored = await context.database
    .get('custom_emojis')
    .query(Q.where('name', Q.oneOf(pictures)))
    .fetch();
  const names = new Set(stored.map(({ name }) => name));
  return rows
    .filter(({ id, isCustom }) => !isCustom || names.has(id))
    .sort((a, b) => b.count - a.count)
    .map(({ id, content, isCustom, extension }) => ({
      content: content ?? id,
      isCustom,
      ...(extension ? { extension } : {}),
    }));
}

/** Two quick presses on one emoji must count as two. */
const countInOrder = inOrder();

export const countUse = (context: ServerContext, { content, isCustom, extension }: EmojiChoice) =>
  countInOrder(async () => {
    const collection = frequentEmojis(context);
    const known = await findRecord(collection, content);
    await saveBatch(context.database, () => [
      known
        ? known.prepareUpdate((row) => void (row.count += 1))
        : prepareCreate(collection, content, (row) => {
            Object.assign(row, { content, isCustom, count: 1 });
            if (extension) row.extension = extension;
          }),
    ]);
  });
