import {
  assignFields,
  findRecord,
  findRecords,
  MessageRecord,
  prepareSave,
  saveBatch,
  SubscriptionRecord,
} from '@/database';
import { databaseName } from '@/database/databaseName';
import { OfflineDatabase } from '@/database/OfflineDatabase';
import { appMigrations } from '@/database/schema/appMigrations';
import { appSchema } from '@/database/schema/appSchema';
import { SqliteAdapter } from '@/database/SqliteAdapter';
import { buildMessage, isMessage } from '@/sync/messages/buildMessage';
import { URL } from '@/sync/models/oneDevice/BaseServer';
import { merge } from '@/sync/rooms/merge';

import type { Server } from './Server';

const database = new OfflineDatabase({
  adapter: new SqliteAdapter({
    dbName: databaseName(URL),
    schema: appSchema,
    migrations: appMigrations,
  }),
  modelClasses: [SubscriptionRecord, MessageRecord],
});

/** Another page of the same browser, which nothing holds up, stores what the server has of a room. */
export async function storeBeside({ members, rooms }: Server, rid: string) {
  const [member, room] = [members.get(rid), rooms.get(rid)].map((each) => structuredClone(each));
  if (!member || !room) return;
  const fields = merge(member as never, room as never, false);
  const messages = [fields.lastMessage as never].filter(isMessage).map(buildMessage);
  const record = await findRecord(database.get('subscriptions'), rid);
  const stored = await findRecords(
    database.get('messages'),
    messages.map(({ _id }) => _id),
  );
  await saveBatch(database, () => [
    prepareSave(database.get('subscriptions'), rid, record, (row) => assignFields(row, fields)),
    ...messages.map((message) =>
      prepareSave(database.get('messages'), message._id, stored.get(message._id), (row) => {
        row.subscription.id = rid;
        assignFields(row, message);
      }),
    ),
  ]);
}
