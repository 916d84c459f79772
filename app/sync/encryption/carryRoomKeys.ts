import { Q } from '@nozbe/watermelondb';

import { saveBatch } from '@/database';

import type { ServerContext } from '../context';
import { importPrivateKey } from './cipher';
import { convertDrafts } from './draftKeys';
import { getEncryption } from './Encryption';
import { unwrapKey, wrapKey } from './roomKey';

/** Both keys as JSON texts, the way they are published. */
export type KeyTexts = { publicKey: string; privateKey: string };

/**
 * To be called before the user's own keys give way to others: what is wrapped for the former ones goes with them, and nobody
 * else may have the key of that room.
 */
export async function carryRoomKeys(context: ServerContext, next: KeyTexts, former: KeyTexts | undefined) {
  const { database, server } = context;
  const read = (keys: KeyTexts | undefined) => keys && importPrivateKey(JSON.parse(keys.privateKey));
  const [opener, formerOpener] = await Promise.all([read(next), read(former)]);
  const open = async (copy: string | null, by: CryptoKey | undefined) =>
    copy && by ? unwrapKey(copy, by).catch(() => undefined) : undefined;
  const wrap = (key: Awaited<ReturnType<typeof open>>) => key && wrapKey(key, JSON.parse(next.publicKey));

  await convertDrafts(server, async (copy) =>
    wrap((await open(copy, opener)) ?? (await open(copy, formerOpener))),
  );
  if (!formerOpener) return;

  const hasFormer = Q.where('former_e2e_key', Q.notEq(null));
  const hasCopy = Q.or(Q.where('e2e_key', Q.notEq(null)), hasFormer);
  const [members, left] = await Promise.all([
    database.get('subscriptions').query(hasCopy).fetch(),
    database.get('rooms').query(hasFormer).fetch(),
  ]);
  const carry = async (row: (typeof members | typeof left)[number]) => {
    const E2EKey = 'E2EKey' in row ? row.E2EKey : null;
    if (await open(E2EKey, opener)) return undefined;
    const copy = await wrap(
      (await open(E2EKey, formerOpener)) ?? (await open(row.formerE2EKey, formerOpener)),
    );
    if (copy) getEncryption(context).noteRoomKey(row.id, { formerE2EKey: copy });
    return copy ? { row, copy } : undefined;
  };
  const carried = await Promise.all([...members, ...left].map(carry));
  await saveBatch(database, () =>
    carried.map((each) => each?.row.prepareUpdate(() => void (each.row.formerE2EKey = each.copy))),
  );
}
