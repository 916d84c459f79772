import type { Model } from '@nozbe/watermelondb';

/** So many stay in any case: several tasks may speak of one record within a moment. */
const LATEST = 500;

/**
 * The records of a table that nobody could keep in memory as a whole. Whoever holds one finds the same object here; one that
 * nobody holds goes, and is read anew when it is wanted. It has what is used of the map that the library has in its place.
 */
export class HeldRecords<R extends Model> {
  private readonly records = new Map<string, WeakRef<R>>();
  private readonly latest: R[] = [];

  get(id: string): R | undefined {
    return this.records.get(id)?.deref();
  }

  set(id: string, record: R) {
    this.records.set(id, new WeakRef(record));
    if (this.latest.push(record) < 2 * LATEST) return;
    this.latest.splice(0, LATEST);
    this.sweep();
  }

  delete(id: string) {
    this.records.delete(id);
  }

  keys() {
    this.sweep();
    return this.records.keys();
  }

  private sweep() {
    for (const [id, record] of this.records) if (!record.deref()) this.records.delete(id);
  }
}
