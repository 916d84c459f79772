import type { SqliteConnection } from '@/platform/sqlite/driver.types';

/**
 * Finds the first rooms of the rooms list without reading all of them. Each release can do without, so the schema's
 * version need not change for it.
 */
export async function indexRooms(connection: SqliteConnection): Promise<void> {
  await connection.run(
    'create index if not exists "subscriptions_listed" on "subscriptions" ("archived", "open", "f", "room_updated_at")',
  );
}
