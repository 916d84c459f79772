import logger from '@nozbe/watermelondb/utils/common/logger';

import { sqliteDriver } from '@/platform/sqlite/driver';

import { addIndexes } from './addIndexes';
import { databaseName, isServerDatabase, SERVERS_DATABASE } from './databaseName';
import { OfflineDatabase } from './OfflineDatabase';
import * as records from './records';
import { appMigrations } from './schema/appMigrations';
import { appSchema } from './schema/appSchema';
import { serversMigrations } from './schema/serversMigrations';
import { serversSchema } from './schema/serversSchema';
import { SqliteAdapter } from './SqliteAdapter';

logger.silence();

const serversDatabase = new OfflineDatabase({
  adapter: new SqliteAdapter({
    dbName: SERVERS_DATABASE,
    schema: serversSchema,
    migrations: serversMigrations,
  }),
  modelClasses: [records.LoggedInUserRecord, records.ServerRecord, records.ServerHistoryRecord],
});

const serverRecords = [
  records.SubscriptionRecord,
  records.RoomRecord,
  records.MessageRecord,
  records.ThreadRecord,
  records.ThreadMessageRecord,
  records.CustomEmojiRecord,
  records.FrequentlyUsedEmojiRecord,
  records.UploadRecord,
  records.SettingRecord,
  records.RoleRecord,
  records.PermissionRecord,
  records.SlashCommandRecord,
  records.UserRecord,
];

type ServerRecordClass = (typeof serverRecords)[number];

/** What is kept of one server. */
export type ServerDatabase = OfflineDatabase<ServerRecordClass>;
export type TableName = ServerRecordClass['table'];

// Records live in their database object: a second one for the same file would miss the first one's changes.
const serverDatabases = new Map<string, ServerDatabase>();

/** The database of one server. Its file is opened, or made, with the first use. */
export const getDatabase = (server: string): ServerDatabase => openFile(databaseName(server));

/** The databases of all servers that the device has one of, also where nobody is logged in any more. */
export const findDatabases = async (): Promise<ServerDatabase[]> =>
  (await sqliteDriver.list()).filter(isServerDatabase).map(openFile);

function openFile(dbName: string): ServerDatabase {
  let database = serverDatabases.get(dbName);
  const former = database?.endedStorage;
  if (!database || former) {
    database = new OfflineDatabase({
      adapter: new SqliteAdapter({
        dbName,
        schema: appSchema,
        migrations: appMigrations,
        onOpened: addIndexes,
        former,
      }),
      modelClasses: serverRecords,
    });
    serverDatabases.set(dbName, database);
  }
  return database;
}

export const DatabaseManager = {
  /** Which servers there are and who is logged in where. */
  servers: serversDatabase,
};
