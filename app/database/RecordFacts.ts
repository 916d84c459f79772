import { type Collection, type Model, Q } from '@nozbe/watermelondb';

/**
 * What lists show of many records, each found by the value of a column. However many rows of a list ask, the records are
 * first read in one go, and one listener hears of the changes.
 */
export class RecordFacts<R extends Model, Fact> {
  private readonly facts = new Map<string, Fact | null>();
  private readonly listeners = new Map<string, Set<() => void>>();
  private wanted: string[] = [];

  constructor(
    private readonly collection: Collection<R>,
    private readonly column: string,
    private readonly pick: (record: R) => Fact | null,
  ) {
    collection.experimentalSubscribe((changes) => {
      for (const { record, type } of changes) {
        const key = String(record._getRaw(column as never));
        if (type !== 'destroyed' && this.facts.has(key)) this.tell(key, pick(record));
      }
    });
  }

  /** Undefined until it has been read; null where there is none. */
  get = (key: string) => this.facts.get(key);

  /** Whoever is being followed. */
  get followed() {
    return this.listeners.keys();
  }

  follow(key: string, onChange: () => void): () => void {
    const listeners = this.listeners.get(key) ?? new Set();
    this.listeners.set(key, listeners.add(onChange));
    if (!this.facts.has(key)) this.want(key);
    return () => {
      listeners.delete(onChange);
      if (listeners.size === 0) this.listeners.delete(key);
    };
  }

  /** What is stored counts no more, until it changes. */
  forget = (key: string) => this.tell(key, null);

  private want(key: string) {
    if (this.wanted.length === 0) queueMicrotask(() => void this.read());
    this.wanted.push(key);
  }

  private async read() {
    const keys = this.wanted;
    this.wanted = [];
    // Rows show without them too.
    const records = await this.collection
      .query(Q.where(this.column, Q.oneOf(keys)))
      .fetch()
      .catch(() => []);
    const facts = new Map(
      records.map((record) => [record._getRaw(this.column as never), this.pick(record)] as const),
    );
    for (const key of keys) this.tell(key, facts.get(key as never) ?? null);
  }

  private tell(key: string, fact: Fact | null) {
    if (this.facts.get(key) === fact) return;
    this.facts.set(key, fact);
    this.listeners.get(key)?.forEach((listener) => listener());
  }
}
