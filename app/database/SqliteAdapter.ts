import type { AppSchema, DatabaseAdapter, RawRecord } from '@nozbe/watermelondb';
import { sanitizedRaw } from '@nozbe/watermelondb/RawRecord';
import type { SerializedQuery } from '@nozbe/watermelondb/Query';
import type { SchemaMigrations } from '@nozbe/watermelondb/Schema/migrations';
import { stepsForMigration } from '@nozbe/watermelondb/Schema/migrations/stepsForMigration';
import type {
  BatchOperation,
  CachedFindResult,
  CachedQueryResult,
  UnsafeExecuteOperations,
} from '@nozbe/watermelondb/adapters/type';
import encodeQuery from '@nozbe/watermelondb/adapters/sqlite/encodeQuery';
import { encodeMigrationSteps, encodeSchema } from '@nozbe/watermelondb/adapters/sqlite/encodeSchema';
import type { ResultCallback } from '@nozbe/watermelondb/utils/fp/Result';

import { sqliteDriver } from '@/platform/sqlite/driver';
import type {
  SqliteConnection,
  SqliteRow,
  SqliteStatement,
  SqliteValue,
} from '@/platform/sqlite/driver.types';

import { encodeBatch } from './encodeBatch';

/** Ids of what was created, changed or deleted, by table; "all" after a reset. */
export type StoredChanges = Record<string, string[]> | 'all';

/** What the adapter has to know of the records in memory. */
export type RecordKeeper = {
  hasRecord(table: string, id: string): boolean;
  onForeignChanges(changes: StoredChanges): void;
};

type Options = {
  dbName: string;
  schema: AppSchema;
  migrations: SchemaMigrations;
  /** Runs before anybody reads the database. */
  onOpened?(connection: SqliteConnection): Promise<void>;
};

const toStatements = (script: string): SqliteStatement[] =>
  script
    .split(';')
    .filter(Boolean)
    .map((sql) => [sql, [[]]]);

/** What is found is turned into the answer in the moment it is given: records may come and go until then. */
function answer<Found, T>(work: Promise<Found>, callback: ResultCallback<T>, toAnswer: (found: Found) => T) {
  work.then(
    (found) => callback({ value: toAnswer(found) }),
    (error) => callback({ error }),
  );
}

const versionMark = ({ version }: AppSchema) => toStatements(`pragma user_version = ${version}`);

const toIds = (rows: SqliteRow[]) => rows.map(({ id }) => String(id));
const nothing = () => undefined;

const NO_SYNC = new Error('This database takes no synchronization files');

/** Keeps the records of one database in SQLite. A database that could not be opened is tried again when next asked for. */
export class SqliteAdapter implements DatabaseAdapter {
  readonly dbName: string;
  readonly schema: AppSchema;
  readonly migrations: SchemaMigrations;
  keeper?: RecordKeeper;
  private readonly onOpened: Options['onOpened'];
  private opening?: Promise<SqliteConnection>;

  constructor({ dbName, schema, migrations, onOpened }: Options) {
    this.dbName = dbName;
    this.schema = schema;
    this.migrations = migrations;
    this.onOpened = onOpened;
  }

  private connect(): Promise<SqliteConnection> {
    if (!this.opening) {
      const opening = this.open();
      this.opening = opening;
      opening.catch(() => {
        this.opening = undefined;
      });
    }
    return this.opening;
  }

  private async open() {
    const connection = await sqliteDriver.open(this.dbName, (changes = 'all') =>
      this.keeper?.onForeignChanges(changes as StoredChanges),
    );
    await this.upgrade(connection);
    await this.onOpened?.(connection);
    return connection;
  }

  /** A file of a later release stays as it is: releases only ever add tables and columns. */
  private async upgrade(connection: SqliteConnection): Promise<void> {
    const [row] = await connection.run('pragma user_version');
    const version = Number(row!.user_version);
    if (version >= this.schema.version) return;
    const steps =
      version > 0 &&
      stepsForMigration({
        migrations: this.migrations,
        fromVersion: version,
        toVersion: this.schema.version,
      });
    const statements = steps ? toStatements(encodeMigrationSteps(steps)) : await this.anew(connection);
    statements.push(...versionMark(this.schema));
    const isUpgraded = await connection.batch(statements, { onlyAtVersion: version });
    // Another page was faster.
    if (!isUpgraded) await this.upgrade(connection);
  }

  /** Empty tables in place of whatever there is. */
  private async anew(connection: SqliteConnection): Promise<SqliteStatement[]> {
    const tables = await connection.run(
      `select name from sqlite_master where type = 'table' and name not like 'sqlite_%'`,
    );
    const drops = tables.map(({ name }): SqliteStatement => [`drop table "${name}"`, [[]]]);
    return [...drops, ...toStatements(encodeSchema(this.schema))];
  }

  private async run(sql: string, args?: SqliteValue[]): Promise<SqliteRow[]> {
    const connection = await this.connect();
    return connection.run(sql, args);
  }

  private async store(statements: SqliteStatement[], notice?: StoredChanges): Promise<void> {
    const connection = await this.connect();
    await connection.batch(statements, { notice });
  }

  private toRecord(table: string, row: SqliteRow): RawRecord | string {
    const id = String(row.id);
    return this.keeper?.hasRecord(table, id) ? id : sanitizedRaw(row, this.schema.tables[table]!);
  }

  /** The stored rows of these records, whether they are in memory or not. */
  async rows(table: string, ids: string[]): Promise<RawRecord[]> {
    const rows = await this.run(`select * from "${table}" where "id" in (select value from json_each(?))`, [
      JSON.stringify(ids),
    ]);
    return rows.map((row) => sanitizedRaw(row, this.schema.tables[table]!));
  }

  find(table: string, id: string, callback: ResultCallback<CachedFindResult>) {
    answer(
      this.run(`select * from "${table}" where "id" = ?`, [id]),
      callback,
      ([row]) => row && this.toRecord(table, row),
    );
  }

  query(query: SerializedQuery, callback: ResultCallback<CachedQueryResult>) {
    answer(this.run(...encodeQuery(query)), callback, (rows) =>
      rows.map((row) => this.toRecord(query.table, row)),
    );
  }

  queryIds(query: SerializedQuery, callback: ResultCallback<string[]>) {
    answer(this.run(...encodeQuery(query)), callback, toIds);
  }

  unsafeQueryRaw(query: SerializedQuery, callback: ResultCallback<unknown[]>) {
    answer(this.run(...encodeQuery(query)), callback, (rows) => rows);
  }

  count(query: SerializedQuery, callback: ResultCallback<number>) {
    answer(this.run(...encodeQuery(query, true)), callback, ([row]) => Number(row!.count));
  }

  batch(operations: BatchOperation[], callback: ResultCallback<void>) {
    const changes: Record<string, string[]> = {};
    for (const [, table, target] of operations) {
      (changes[table] ??= []).push(typeof target === 'string' ? target : target.id);
    }
    answer(this.store(encodeBatch(operations, this.schema), changes), callback, nothing);
  }

  unsafeResetDatabase(callback: ResultCallback<void>) {
    const reset = async () => {
      const connection = await this.connect();
      await this.store([...(await this.anew(connection)), ...versionMark(this.schema)], 'all');
    };
    answer(reset(), callback, nothing);
  }

  unsafeExecute(work: UnsafeExecuteOperations, callback: ResultCallback<void>) {
    const statements =
      'sqls' in work
        ? work.sqls.map(([sql, args]): SqliteStatement => [sql, [args as SqliteValue[]]])
        : toStatements((work as { sqlString: string }).sqlString);
    answer(this.store(statements, 'all'), callback, nothing);
  }

  getLocal(key: string, callback: ResultCallback<string | undefined>) {
    answer(
      this.run(`select "value" from "local_storage" where "key" = ?`, [key]),
      callback,
      ([row]) => row && String(row.value),
    );
  }

  setLocal(key: string, value: string, callback: ResultCallback<void>) {
    const sql = `insert or replace into "local_storage" ("key", "value") values (?, ?)`;
    answer(this.store([[sql, [[key, value]]]]), callback, nothing);
  }

  removeLocal(key: string, callback: ResultCallback<void>) {
    answer(this.store([[`delete from "local_storage" where "key" = ?`, [[key]]]]), callback, nothing);
  }

  getDeletedRecords(table: string, callback: ResultCallback<string[]>) {
    answer(this.run(`select "id" from "${table}" where "_status" = 'deleted'`), callback, toIds);
  }

  destroyDeletedRecords(table: string, ids: string[], callback: ResultCallback<void>) {
    const sql = `delete from "${table}" where "id" = ?`;
    answer(this.store([[sql, ids.map((id) => [id])]], { [table]: ids }), callback, nothing);
  }

  unsafeLoadFromSync(_id: number, callback: ResultCallback<unknown>) {
    callback({ error: NO_SYNC });
  }

  provideSyncJson(_id: number, _json: string, callback: ResultCallback<void>) {
    callback({ error: NO_SYNC });
  }
}
