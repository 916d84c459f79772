import type { SqliteConnection } from '@/platform/sqlite/driver.types';

/** What a list shows first is found through these without reading all the rest. */
const INDEXES = [
  '"subscriptions_listed" on "subscriptions" ("archived", "open", "f", "room_updated_at")',
  '"messages_in_order" on "messages" ("rid", "ts")',
  '"thread_messages_in_order" on "thread_messages" ("rid", "ts")',
  // For the few that were not sent when the app ended.
  '"messages_by_status" on "messages" ("status")',
  '"thread_messages_by_status" on "thread_messages" ("status")',
  // For those whose key was not at hand when they came.
  '"messages_encrypted" on "messages" ("t", "e2e")',
  '"thread_messages_encrypted" on "thread_messages" ("t", "e2e")',
];

/** Each release can do without an index, so the schema's version need not change for one. */
export async function addIndexes(connection: SqliteConnection): Promise<void> {
  await connection.batch(INDEXES.map((index) => [`create index if not exists ${index}`, [[]]]));
}
