import { oneFor } from '@/lib/oneFor';
import { Failure } from '@/platform/failure';
import { inOrder } from '@/platform/inOrder';
import { store } from '@/store';

import type { ServerContext } from '../context';
import { changeWhenAgreed } from './changeField';

export type TranslationChange = { autoTranslate: boolean } | { autoTranslateLanguage: string };

/** What is chosen last must also reach the server last. */
const turnsOf = oneFor((_: ServerContext) => inOrder());

/** Has a room's messages translated, or not, or into another language. It holds once the server has taken it. */
export const saveTranslation = (context: ServerContext, rid: string, change: TranslationChange) =>
  turnsOf(context)(async () => {
    // The call would wait for the next connection, and so would the user.
    if (!store.getState().meteor.connected) throw new Failure('Network_failed');
    const ask = () =>
      context.client.saveAutoTranslate(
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
    await changeWhenAgreed(context, rid, ask, (row) => void Object.assign(row, change));
  });
