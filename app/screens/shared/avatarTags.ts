import { useCallback, useSyncExternalStore } from 'react';

import {
  getDatabase,
  RecordFacts,
  type ServerDatabase,
  type SubscriptionRecord,
  type UserRecord,
} from '@/database';
import { oneFor } from '@/lib/oneFor';

type Owner = UserRecord | SubscriptionRecord;

/** What names the owner of a picture: someone's user name, or a room's id. */
export type AvatarOwner = { table: 'users' | 'subscriptions'; key: string };

const readTag = ({ avatarETag }: Owner) => avatarETag;

/** The version tags of the pictures on screen. */
const allTagsOf = oneFor((database: ServerDatabase) => ({
  users: new RecordFacts(database.get('users'), 'username', readTag),
  subscriptions: new RecordFacts(database.get('subscriptions'), 'id', readTag),
}));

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
