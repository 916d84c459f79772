import { Model, type RawRecord } from '@nozbe/watermelondb';

/** What the records of a database were before changes that are not written yet. */
export type FormerRows = Map<OfflineRecord, RawRecord>;

/**
 * Several sources may speak of one record in the same write. Whoever prepares it again adds to what is prepared, and what is
 * to go, or has gone, takes no further change.
 */
export abstract class OfflineRecord extends Model {
  /** Also as long as it is only about to go. */
  get isGone() {
    return this._raw._status === 'deleted';
  }

  /** Whether this row says something else of it. */
  differsFrom(row: RawRecord): boolean {
    const columns = this.collection.schema.columnArray;
    const stands = (raw: RawRecord, name: string) => (raw as Record<string, unknown>)[name];
    return (
      this.isGone !== (row._status === 'deleted') ||
      columns.some(({ name }) => this.isContent(name) && stands(this._raw, name) !== stands(row, name))
    );
  }

  /** Not so a column that only tells when the others changed. */
  protected isContent(_column: string) {
    return true;
  }

  /** The library's own check puts a complaint into words for each value that is set, and thousands come at once. */
  __ensureCanSetRaw() {
    if (!this._isEditing || this.isGone) throw new Error(`${this.table} ${this.id} can't be changed now`);
  }

  prepareUpdate(change?: (record: this) => void): this {
    if (this.isGone) return this;
    const isNew = this._preparedState === 'create';
    this.prepareAnew();
    super.prepareUpdate(change);
    if (isNew) this._preparedState = 'create';
    return this;
  }

  prepareDestroyPermanently(): this {
    if (this.isGone) return this;
    this.prepareAnew();
    return super.prepareDestroyPermanently();
  }

  /** Answers whether it was about to go, and does no more. */
  comeBack(): boolean {
    if (!this.isGone) return false;
    this._raw._status = 'updated';
    return true;
  }

  private prepareAnew() {
    const { formerRows } = this.database as unknown as { formerRows: FormerRows };
    if (!formerRows.has(this)) formerRows.set(this, { ...this._raw });
    this._preparedState = null;
  }

  /** Takes back what was prepared, be it half done. */
  goBackTo(row: RawRecord) {
    this._raw = row;
    this._preparedState = null;
    this._isEditing = false;
  }
}
