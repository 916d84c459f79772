import { type Collection, Database, type Model, type RawRecord } from '@nozbe/watermelondb';
import type { CollectionChangeSet } from '@nozbe/watermelondb/Collection';

import { AppEventEmitter } from '@/lib/appEvents';
import { logError } from '@/lib/log';

import type { Kept } from './emptying';
import { HeldRecords } from './HeldRecords';
import type { FormerRows, OfflineRecord } from './OfflineRecord';
import { StoredMessage } from './records/StoredMessage';
import { markChanged } from './recordVersion';
import type { SqliteAdapter, StoredChanges } from './SqliteAdapter';
import { findRecord } from './writing';

type RecordClass = { table: string; prototype: OfflineRecord };

type Options<C extends RecordClass> = { adapter: SqliteAdapter; modelClasses: C[] };
type Prepared = Model | null | undefined | void | false;

/** Not part of the library's types. */
type Notifier = { _notify(changes: [table: string, changes: CollectionChangeSet<Model>][]): void };

/**
 * What the server tells may reach a task that still believes the record to be unknown, while another task or page has just
 * stored it. The second creation then changes the first one's record, save for what it leaves empty. One that is about to go
 * is made anew.
 */
function asChangeOf(known: OfflineRecord, record: OfflineRecord): OfflineRecord {
  const isAnew = known.comeBack();
  known.prepareUpdate(() => {
    for (const { name } of record.collection.schema.columnArray) {
      const value = record._getRaw(name);
      if (isAnew || value !== null) known._setRaw(name, value);
    }
  });
  record._raw = known._raw;
  record._preparedState = null;
  return known;
}

/** A table's name tells which records it has. Only with the first line may this narrow what the library's own "get" takes. */
export interface OfflineDatabase<C extends RecordClass> {
  get(table: never): never;
  get<Name extends C['table']>(table: Name): Collection<Extract<C, { table: Name }>['prototype']>;
}

/**
 * Keeps the records in memory in line with what is stored, also when another page writes, when a write fails and
 * when the database is emptied.
 */
export class OfflineDatabase<C extends RecordClass> extends Database {
  private readonly storage: SqliteAdapter;
  readonly formerRows: FormerRows = new Map();

  constructor({ adapter, modelClasses }: Options<C>) {
    super({ adapter, modelClasses: modelClasses as never });
    this.storage = adapter;
    for (const { modelClass, _cache } of Object.values(this.collections.map)) {
      if (modelClass.prototype instanceof StoredMessage) _cache.map = new HeldRecords() as never;
    }
    adapter.keeper = {
      hasRecord: (table, id) => this.recordInMemory(table, id) !== undefined,
      findFormer: (table, id) => this.formerRows.get(this.recordInMemory(table, id)!),
      onForeignChanges: (changes) => {
        // No write of this page runs meanwhile, so that what is read is the latest there is.
        this.read(() => this.refresh(changes)).catch(logError);
      },
      onLost: () => AppEventEmitter.emit('DATA_LOST', { database: this }),
    };
  }

  /** What is prepared and not written by the end of a write never will be. */
  write<T>(work: Parameters<typeof Database.prototype.write<T>>[0], description?: string): Promise<T> {
    return super.write(async (writer) => {
      try {
        return await work(writer);
      } finally {
        this.takeBack();
      }
    }, description);
  }

  async batch(...records: (Prepared | Prepared[])[]): Promise<void> {
    const prepared = this.asChanges(records.flat() as OfflineRecord[]);
    const touched: Record<string, string[]> = {};
    // Who shows a new record already has to hear that it has changed since. The library tells only of those that are stored.
    const changedSince = prepared.filter(
      (record) => record._preparedState === 'create' && this.formerRows.has(record),
    );
    for (const record of prepared) {
      markChanged(record);
      (touched[record.table] ??= []).push(record.id);
    }
    try {
      await super.batch(prepared);
      for (const record of changedSince) record._notifyChanged();
      for (const record of prepared) this.formerRows.delete(record);
    } catch (error) {
      this.takeBack();
      await this.refresh(touched).catch(logError);
      throw error;
    }
  }

  /**
   * Empties the database save for this, of which nothing is missing at any moment. Work that waits to write is called off;
   * live queries go on.
   */
  async unsafeResetDatabase(kept?: Kept): Promise<void> {
    this._ensureInWriter('Emptying the database');
    this._workQueue._abortPendingWork();
    await this.storage.reset(kept);
    await this.refresh('all');
  }

  /** Whose chats are stored, as far as that was noted. */
  readPerson = () => this.storage.readPerson();

  /** Whether the file is a later release's, which may have more in it than this one knows. */
  isOfLaterRelease = () => this.storage.isOfLaterRelease();

  /** From now on all work in here is this person's, and ends when what is stored becomes another's or is removed. */
  openFor(person: string) {
    this.storage.person = person;
  }

  get person(): string | undefined {
    return this.storage.person;
  }

  /** Notes whose chats are stored. With `kept` all the rest goes, as the former person's. */
  nameOwner = (person: string, kept?: Kept): Promise<void> =>
    this.write(async () => {
      await this.storage.nameOwner(person, kept);
      if (kept) await this.refresh('all');
    });

  /** Calls off all that is still to be read or written in here, for good: the next use of the file gets a new database. */
  end() {
    this.storage.end();
  }

  /** What takes the place of this database, once it has ended, goes on with its file. */
  get endedStorage(): SqliteAdapter | undefined {
    return this.storage.hasEnded ? this.storage : undefined;
  }

  /** A record that has been read already, without waiting for the database. */
  recall<Name extends C['table']>(
    table: Name,
    id: string,
  ): Extract<C, { table: Name }>['prototype'] | undefined {
    const record = this.recordInMemory(table, id);
    return record?.isGone ? undefined : (record as Extract<C, { table: Name }>['prototype'] | undefined);
  }

  /** A record, which is read only where it hasn't been yet. Null when there is none. Fails once the database has ended. */
  async find<Name extends C['table']>(
    table: Name,
    id: string,
  ): Promise<Extract<C, { table: Name }>['prototype'] | null> {
    const known = this.storage.hasEnded ? undefined : this.recall(table, id);
    return known ?? findRecord(this.get(table), id);
  }

  private recordInMemory(table: string, id: string): OfflineRecord | undefined {
    return this.collections.get(table)._cache.get(id) as OfflineRecord | undefined;
  }

  /** Each record once, whoever has prepared it. One that went meanwhile has nothing left to change. */
  private asChanges(prepared: (OfflineRecord | null)[]): OfflineRecord[] {
    const changes = new Set<OfflineRecord>();
    const created = new Map<string, OfflineRecord>();
    for (const record of prepared) {
      if (!record) continue;
      const { table, id } = record;
      const known =
        record._preparedState === 'create' && (this.recordInMemory(table, id) ?? created.get(table + id));
      if (known && known !== record) changes.add(asChangeOf(known, record));
      else if (record._preparedState) changes.add(record);
      if (record._preparedState === 'create') created.set(table + id, record);
    }
    return [...changes].filter((record) => this.isChange(record));
  }

  /** The server tells much that is stored already: that is neither written nor drawn again. */
  private isChange(record: OfflineRecord): boolean {
    const row = this.formerRows.get(record);
    if (record._preparedState !== 'update' || !row || record.differsFrom(row)) return true;
    record.goBackTo(row);
    this.formerRows.delete(record);
    return false;
  }

  /** Records that show what was not stored go back to what is. */
  private takeBack() {
    const changes: Record<string, CollectionChangeSet<Model>> = {};
    for (const [record, row] of this.formerRows) {
      const wasChanged = record.differsFrom(row);
      record.goBackTo(row);
      if (!wasChanged) continue;
      markChanged(record);
      (changes[record.table] ??= []).push({ record, type: 'updated' });
    }
    this.formerRows.clear();
    if (Object.keys(changes).length) this.tell(Object.entries(changes));
  }

  private tell(changes: Parameters<Notifier['_notify']>[0]) {
    (this as unknown as Notifier)._notify(changes);
  }

  /** Reads anew what was touched, and tells those who watch it. */
  private async refresh(changes: StoredChanges): Promise<void> {
    const notices: Parameters<Notifier['_notify']>[0] = [];
    // Not those of the changes: a page of a later release may know of more tables.
    for (const table of Object.keys(this.collections.map)) {
      const ids = changes === 'all' ? [...this.collections.get(table)._cache.map.keys()] : changes[table];
      if (!ids) continue;
      notices.push([table, await this.refreshTable(table, ids)]);
      // A change told without a record: lists have to be read again, since the file may have more news than the records here.
      notices.push([table, []]);
    }
    this.tell(notices);
  }

  private async refreshTable(table: string, ids: string[]): Promise<CollectionChangeSet<Model>> {
    const collection = this.collections.get(table);
    // Those who follow the whole table have to hear of records that are not in memory yet.
    const isFollowed = collection._subscribers.length > 0;
    const wanted = isFollowed ? ids : ids.filter((id) => this.recordInMemory(table, id));
    const rows = new Map<string, RawRecord>();
    if (wanted.length) for (const row of await this.storage.rows(table, wanted)) rows.set(row.id, row);

    const changes: CollectionChangeSet<Model> = [];
    for (const id of wanted) {
      const record = this.recordInMemory(table, id);
      const row = rows.get(id);
      if (record && row) {
        // With "all" most are as they were, and need no new drawing.
        const isChanged = record.differsFrom(row);
        record._raw = row;
        if (!isChanged) continue;
        markChanged(record);
        changes.push({ record, type: 'updated' });
      } else if (row) {
        changes.push({ record: collection._cache.recordFromQueryResult(row), type: 'created' });
      } else if (record) {
        record._raw._status = 'deleted';
        changes.push({ record, type: 'destroyed' });
      }
    }
    collection._applyChangesToCache(changes);
    return changes;
  }
}
