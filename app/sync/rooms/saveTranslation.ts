import { saveBatch, type SubscriptionRecord } from '@/database';
import { Failure } from '@/platform/failure';
import { store } from '@/store';

import type { ServerContext } from '../context';

export type TranslationChange = { autoTranslate: boolean } | { autoTranslateLanguage: string };

/** Has a room's messages translated, or not, or into another language. It holds once the server has taken it. */
export async function saveTranslation(
  { client, database }: ServerContext,
  room: SubscriptionRecord,
  change: TranslationChange,
) {
  const { rid } = room;
  // The call would wait for the next connection, and so would the user.
  if (!store.getState().meteor.connected) throw new Failure('Network_failed');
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
