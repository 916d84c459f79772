import { Q } from '@nozbe/watermelondb';

import type { MessageRecord } from '@/database';

import type { ServerContext } from '../context';
import { generateLoadMoreId, MESSAGE_TYPE_ANY_LOAD } from './markers';

/** The places in a room where more of its history can be loaded. */
export async function findMarkers({ database }: ServerContext, rid: string): Promise<MessageRecord[]> {
  // By their ids alone: an index finds these, whatever the length of the history.
  const markers = await database
    .get('messages')
    .query(
      Q.where('id', Q.gte(generateLoadMoreId(''))),
      // What comes right after all that begin so.
      Q.where('id', Q.lt('load-more.')),
      Q.where('t', Q.oneOf(MESSAGE_TYPE_ANY_LOAD)),
    )
    .fetch();
  return markers.filter(({ subscription }) => subscription.id === rid);
}
