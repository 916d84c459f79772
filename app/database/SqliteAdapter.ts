import type { AppSchema, DatabaseAdapter, RawRecord } from '@nozbe/watermelondb';
import encodeQuery from '@nozbe/watermelondb/adapters/sqlite/encodeQuery';
import { encodeMigrationSteps, encodeSchema } from '@nozbe/watermelondb/adapters/sqlite/encodeSchema';
import type {
  BatchOperation,
  CachedFindResult,
  CachedQueryResult,
  UnsafeExecuteOperations,
} from '@nozbe/watermelondb/adapters/type';
import type { SerializedQuery } from '@nozbe/watermelondb/Query';
import { sanitizedRaw } from '@nozbe/watermelondb/RawRecord';
import type { SchemaMigrations } from '@nozbe/watermelondb/Schema/migrations';
import { stepsForMigration } from '@nozbe/watermelondb/Schema/migrations/stepsForMigration';
import type { ResultCallback } from '@nozbe/watermelondb/utils/fp/Result';

import { Cancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { sqliteDriver } from '@/platform/sqlite/driver';
import type {
  BatchOptions,
  SqliteConnection,
  SqliteRow,
  SqliteStatement,
  SqliteValue,
} from '@/platform/sqlite/driver.types';

import { encodeEmptying, findTables, giveSpaceBack, type Kept } from './emptying';
import { encodeBatch } from './encodeBatch';
import { isOvertaken, Overtaken, requireKnown } from './overtaken';
import { FIND_PERSON, namePerson, READ_PERSON, requirePerson } from './personMark';
import { explainOpenError, explainWriteError } from './storageFailure';

/** Ids of what was created, changed or deleted, by table; "all" after a reset. */
export type StoredChanges = Record<string, string[]> | 'all';

/** What the adapter has to know of the records in memory. */
export type RecordKeeper = {
  hasRecord(table: string, id: string): boolean;
  /** What was known of a record before the change that is being written. */
  findFormer(table: string, id: string): RawRecord | undefined;
  onForeignChanges(changes: StoredChanges): void;
  /** What is stored is no longer that of the person it was opened for. */
  onLost(): void;
};

/** The open file, which an adapter hands on to the one that takes its place. */
type Link = { opening?: Promise<SqliteConnection>; adapter: SqliteAdapter };

type StoreOptions = BatchOptions & { notice?: StoredChanges };

type Options = {
  dbName: string;
  schema: AppSchema;
  migrations: SchemaMigrations;
  /** Runs before anybody reads the database, and again once it was emptied. */
  onOpened?(connection: SqliteConnection): Promise<void>;
  /** The ended adapter of the same file. */
  former?: SqliteAdapter;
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

/** Says whose the file is, and keeps what that person was typing in threads. */
const KEPT_BY_KEY = 'local_storage';

const readVersion = async (connection: SqliteConnection) => {
  const [row] = await connection.run('pragma user_version');
  return Number(row!.user_version);
};

const NO_SYNC = new Error('This database takes no synchronization files');

/**
 * Keeps the records of one database in SQLite. A database that could not be opened is tried again when next asked for.
 * Once it was opened for a person it reads and writes only while the file is that person's, whoever empties it or takes it
 * over, be it another page. From then on it has ended: work that was still on its way is called off.
 */
export class SqliteAdapter implements DatabaseAdapter {
  readonly dbName: string;
  readonly schema: AppSchema;
  readonly migrations: SchemaMigrations;
  keeper?: RecordKeeper;
  private readonly onOpened: Options['onOpened'];
  private readonly link: Link;
  person?: string;
  hasEnded = false;

  constructor({ dbName, schema, migrations, onOpened, former }: Options) {
    this.dbName = dbName;
    this.schema = schema;
    this.migrations = migrations;
    this.onOpened = onOpened;
    this.link = former?.link ?? { adapter: this };
    this.link.adapter = this;
  }

  end() {
    this.hasEnded = true;
  }

  private connect(): Promise<SqliteConnection> {
    if (this.hasEnded) return Promise.reject(new Cancelled());
    const { link } = this;
    if (!link.opening) {
      const opening = this.open();
      link.opening = opening;
      opening.catch(() => {
        link.opening = undefined;
      });
    }
    return link.opening;
  }

  /** Fails when the file was found to be somebody else's by now. */
  private checkPerson(person: string, found: SqliteRow | undefined) {
    if (found?.value !== person && !this.hasEnded) {
      this.end();
      this.keeper?.onLost();
    }
    if (this.hasEnded) throw new Cancelled();
  }

  async readPerson(): Promise<string | undefined> {
    const [row] = await this.run(FIND_PERSON);
    return row && String(row.value);
  }

  isOfLaterRelease = async () => (await readVersion(await this.connect())) > this.schema.version;

  /** Notes whose the file is. With `kept` all the rest is removed in the same moment. */
  async nameOwner(person: string, kept?: Kept): Promise<void> {
    const name = namePerson(person);
    if (kept) await this.empty(kept, [name]);
    else await this.store([name], { notice: 'all' });
  }

  private async open() {
    try {
      return await this.openFile();
    } catch (error) {
      throw explainOpenError(error);
    }
  }

  private async openFile() {
    const connection = await sqliteDriver.open(this.dbName, (changes = 'all') =>
      this.link.adapter.noteForeignChanges(changes as StoredChanges),
    );
    await this.upgrade(connection);
    await this.onOpened?.(connection);
    // The last page that emptied it may have ended before it came to this, or had no room for it.
    this.giveSpaceBack(connection);
    return connection;
  }

  private async noteForeignChanges(changes: StoredChanges) {
    if (changes === 'all' && !this.hasEnded) await this.lookAnew().catch(logError);
    if (!this.hasEnded) this.keeper?.onForeignChanges(changes);
  }

  /** Another page may have emptied the file for somebody else, or one of an early release put its own tables there. */
  private async lookAnew() {
    const connection = await this.connect();
    if (await this.upgrade(connection)) await this.onOpened?.(connection);
    // Also where nothing is shown that would be read anew.
    if (this.person !== undefined) await this.readPerson().catch(nothing);
  }

  /**
   * Answers whether there was anything to do. A file of a later release stays as it is: releases only ever add tables and
   * columns.
   */
  private async upgrade(connection: SqliteConnection): Promise<boolean> {
    const version = await readVersion(connection);
    if (version >= this.schema.version) return false;
    // Without this the engine may go by the tables that it saw last, and refuse a column that they had.
    const tables = await findTables(connection);
    const steps =
      version > 0 &&
      stepsForMigration({
        migrations: this.migrations,
        fromVersion: version,
        toVersion: this.schema.version,
      });
    const statements = steps ? toStatements(encodeMigrationSteps(steps)) : this.anew(tables);
    statements.push(...versionMark(this.schema));
    const isUpgraded = await connection.batch(statements, { onlyAtVersion: version });
    // Another page was faster.
    if (!isUpgraded) await this.upgrade(connection);
    return true;
  }

  /** Empty tables in place of these. */
  private anew(tables: string[]): SqliteStatement[] {
    const drops = tables.map((name): SqliteStatement => [`drop table "${name}"`, [[]]]);
    return [...drops, ...toStatements(encodeSchema(this.schema))];
  }

  /** Removes what is not to be kept and stores what follows, both or neither. */
  private async empty(kept: Kept, following: SqliteStatement[] = []): Promise<void> {
    const connection = await this.connect();
    const version = await readVersion(connection);
    const statements = await encodeEmptying(connection, this.schema, kept);
    const options: StoreOptions = { notice: 'all', onlyAtVersion: version };
    const isDone = await this.store([...statements, ...following], options);
    // Another page has just brought the file to a later release, which may have more tables.
    if (!isDone) await this.empty(kept, following);
    else this.giveSpaceBack(connection);
  }

  /** Nobody waits for it. It needs some room itself: without that, the next one who opens the file tries again. */
  private giveSpaceBack(connection: SqliteConnection) {
    giveSpaceBack(connection, this.schema).catch(nothing);
  }

  private async run(sql: string, args?: SqliteValue[]): Promise<SqliteRow[]> {
    const connection = await this.connect();
    const { person } = this;
    if (person === undefined) return connection.run(sql, args);
    // Asked in the same go, and last: whatever was read before is the person's own then.
    const rows = await connection.run(sql, args, READ_PERSON).catch((error) => this.fail(connection, error));
    this.checkPerson(person, rows.pop());
    return rows;
  }

  /** Work may fail because the file is somebody else's by now, who has other tables there. */
  private async fail(connection: SqliteConnection, error: unknown): Promise<never> {
    const { person } = this;
    const rows = person === undefined ? undefined : await connection.run(READ_PERSON).catch(nothing);
    if (rows) this.checkPerson(person!, rows[0]);
    throw error;
  }

  private async store(statements: SqliteStatement[], options: StoreOptions = {}): Promise<boolean> {
    const connection = await this.connect();
    const { person } = this;
    const mark = person === undefined ? [] : [requirePerson(person)];
    try {
      return await connection.batch([...mark, ...statements], options);
    } catch (error) {
      return this.fail(connection, isOvertaken(error) ? new Overtaken() : explainWriteError(error));
    }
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
    const [sql, args] = encodeQuery(query);
    const { table } = query;
    answer(this.run(sql.replace(`"${table}".* from`, `"${table}"."id" from`), args), callback, toIds);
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
    const known = requireKnown(operations, (table, id) => this.keeper?.findFormer(table, id));
    answer(
      this.store([...known, ...encodeBatch(operations, this.schema)], { notice: changes }),
      callback,
      nothing,
    );
  }

  unsafeResetDatabase(callback: ResultCallback<void>) {
    answer(this.reset(), callback, nothing);
  }

  /** Empties the file save for this, and for what says whose it is where it was opened for a person. */
  reset = (kept: Kept = {}): Promise<void> =>
    this.empty(this.person === undefined ? kept : { ...kept, tables: [KEPT_BY_KEY] });

  unsafeExecute(work: UnsafeExecuteOperations, callback: ResultCallback<void>) {
    const statements =
      'sqls' in work
        ? work.sqls.map(([sql, args]): SqliteStatement => [sql, [args as SqliteValue[]]])
        : toStatements((work as { sqlString: string }).sqlString);
    answer(this.store(statements, { notice: 'all' }), callback, nothing);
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
    answer(this.store([[sql, ids.map((id) => [id])]], { notice: { [table]: ids } }), callback, nothing);
  }

  unsafeLoadFromSync(_id: number, callback: ResultCallback<unknown>) {
    callback({ error: NO_SYNC });
  }

  provideSyncJson(_id: number, _json: string, callback: ResultCallback<void>) {
    callback({ error: NO_SYNC });
  }
}
