import { Q } from '@nozbe/watermelondb';

import type { ServerDatabase } from '@/database';
import { MessageStatus } from '@/lib/messageStatus';

import type { ServerContext } from '../context';

const isUnsent = Q.where('status', Q.gt(MessageStatus.SENT));

/** The rows of what the user wrote or chose and the server doesn't have yet, be it on its way or failed. */
export const fetchUnsent = (database: ServerDatabase) =>
  Promise.all([
    database.get('messages').query(isUnsent).fetch(),
    database.get('thread_messages').query(isUnsent).fetch(),
    database.get('uploads').query().fetch(),
  ]);

type Unsent = { rid: string | null | undefined; text: string; roomName?: string | null };

/** The same once each, with the room that it is for, or the name of one that the user is in no more. */
export async function findUnsent({ database }: ServerContext) {
  // In line with the writes: what was sent a moment ago may still be on its way into the database.
  const [messages, replies, uploads] = await database.read(() => fetchUnsent(database));
  // A reply has a row in the room and one in its thread.
  const texts = new Map([...replies, ...messages].map((row) => [row.id, row]));
  const all: Unsent[] = [
    ...[...texts.values()].map(({ subscription, msg }) => ({ rid: subscription.id, text: msg ?? '' })),
    ...uploads.map(({ subscription, roomName, name, path }) => ({
      rid: subscription.id,
      text: name || path || '',
      roomName,
    })),
  ];
  const isOfThese = Q.where('id', Q.oneOf(all.flatMap(({ rid }) => rid ?? [])));
  const rooms = await database.get('subscriptions').query(isOfThese).fetch();
  return all.map(({ rid, ...unsent }) => ({ ...unsent, room: rooms.find(({ id }) => id === rid) }));
}
