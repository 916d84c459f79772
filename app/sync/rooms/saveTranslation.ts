import { saveBatch, type SubscriptionRecord } from '@/database';

import type { ServerContext } from '../context';

export type TranslationChange = { autoTranslate: boolean } | { autoTranslateLanguage: string };

/** Has a room's messages translated, or not, or into another language. It holds once the server has taken it. */
export async function saveTranslation(
  { client, database }: ServerContext,
  room: SubscriptionRecord,
  change: TranslationChange,
) {
  const { rid } = room;
  await client.saveAutoTranslate(
    'autoTranslate' in change
      ? {
          rid,
          field: 'autoTranslate',
          value: change.autoTranslate ? '1' : '0',
          // Of a room that has none yet.
          options: { defaultLanguage: 'en' },
        }
      : { rid, field: 'autoTranslateLanguage', value: change.autoTranslateLanguage },
  );
  await saveBatch(database, () => [room.prepareUpdate((row) => void Object.assign(row, change))]);
}
