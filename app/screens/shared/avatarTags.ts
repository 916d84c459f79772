import { type Collection, type Database, Q } from '@nozbe/watermelondb';
import { useCallback, useSyncExternalStore } from 'react';

import { getDatabase, type SubscriptionRecord, type UserRecord } from '@/database';
import { oneFor } from '@/lib/oneFor';

type Owner = UserRecord | SubscriptionRecord;

/** What names the owner of a picture: someone's user name, or a room's id. */
export type AvatarOwner = { table: 'users' | 'subscriptions'; key: string };

const COLUMNS = { users: 'username', subscriptions: 'id' } as const;

/**
 * The version tags of the pictures on screen. However many pictures a list draws, their first tags are read in one
 * go, and one listener hears of the changes.
 */
class AvatarTags {
  private readonly tags = new Map<string, string | null>();
  private readonly listeners = new Map<string, Set<() => void>>();
  private wanted: string[] = [];

  constructor(
    private readonly collection: Collection<Owner>,
    private readonly column: string,
  ) {
    collection.experimentalSubscribe((changes) => {
      for (const { record, type } of changes) {
        const key = String(record._getRaw(column));
        if (type !== 'destroyed' && this.tags.has(key)) this.tell(key, record.avatarETag);
      }
    });
  }

  /** Undefined until it has been read; null when the owner has none. */
  get = (key: string) => this.tags.get(key);

  follow(key: string, onChange: () => void): () => void {
    const listeners = this.listeners.get(key) ?? new Set();
    this.listeners.set(key, listeners.add(onChange));
    if (!this.tags.has(key)) this.want(key);
    return () => {
      listeners.delete(onChange);
      if (listeners.size === 0) this.listeners.delete(key);
    };
  }

  private want(key: string) {
    if (this.wanted.length === 0) queueMicrotask(() => void this.read());
    this.wanted.push(key);
  }

  private async read() {
    const keys = this.wanted;
    this.wanted = [];
    // Without a tag the picture still shows.
    const owners = await this.collection
      .query(Q.where(this.column, Q.oneOf(keys)))
      .fetch()
      .catch(() => []);
    const tags = new Map(owners.map((owner) => [owner._getRaw(this.column), owner.avatarETag]));
    for (const key of keys) this.tell(key, tags.get(key) ?? null);
  }

  private tell(key: string, tag: string | null) {
    if (this.tags.get(key) === tag) return;
    this.tags.set(key, tag);
    this.listeners.get(key)?.forEach((listener) => listener());
  }
}

const allTagsOf = oneFor((database: Database) => {
  const open = (name: AvatarOwner['table']) => new AvatarTags(database.get(name), COLUMNS[name]);
  return { users: open('users'), subscriptions: open('subscriptions') };
});

const tagsOf = (server: string, table: AvatarOwner['table']) => allTagsOf(getDatabase(server))[table];

const nothing = () => {};

/** The tag of someone's or a room's current picture; undefined until it is known, or when nobody is named. */
export function useAvatarTag(server: string, owner: AvatarOwner | undefined): string | null | undefined {
  const { table, key } = owner ?? {};
  const isNamed = server !== '' && table !== undefined && key !== undefined;
  const follow = useCallback(
    (onChange: () => void) => (isNamed ? tagsOf(server, table).follow(key, onChange) : nothing),
    [isNamed, server, table, key],
  );
  return useSyncExternalStore(follow, () => (isNamed ? tagsOf(server, table).get(key) : undefined));
}
