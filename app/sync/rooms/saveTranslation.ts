import { saveBatch, type SubscriptionRecord } from '@/database';

import type { ServerContext } from '../context';

type Change =
  | { autoTranslate: boolean; autoTranslateLanguage?: undefined }
  | { autoTranslateLanguage: string; autoTranslate?: undefined };

/** Has a room's messages translated, or not, or into another language. It holds once the server has taken it. */
export async function saveTranslation(
  { client, database }: ServerContext,
  room: SubscriptionRecord,
  change: Change,
) {
  const { autoTranslate, autoTranslateLanguage } = change;
  await client.saveAutoTranslate(
    autoTranslateLanguage === undefined
      ? {
          rid: room.rid,
          field: 'autoTranslate',
          value: autoTranslate ? '1' : '0',
          options: { defaultLanguage: 'en' },
        }
      : { rid: room.rid, field: 'autoTranslateLanguage', value: autoTranslateLanguage },
  );
  await saveBatch(database, () => [room.prepareUpdate((row) => void Object.assign(row, change))]);
}
