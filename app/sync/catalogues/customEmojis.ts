/*
 * Keeps a server's custom emojis in the database and mirrors them in the store. A load asks for
 * the changes since the newest stored record, saves them through storeRecords and then rebuilds
 * the store's whole map from the database.
 */
import { readIdentified } from '@/lib/shapes';
import { store } from '@/store';
import * as actions from '@/store/actions/customEmojis';
import type { CustomEmojis } from '@/store/types';

import { isCurrent, type ServerContext } from '../context';
import { isOlderThan } from './isOlderThan';
import { byId, findNewestChange, storeRecords } from './storeRecords';

type Emoji = { _id: string; name: string; aliases?: string[]; extension: string; _updatedAt: string };
type Changes = { update?: Emoji[]; remove?: { _id: string }[] };

async function fetchChanges(context: ServerContext, isWhole: boolean): Promise<Changes> {
  const { client } = context;
  const updatedSince = isWhole ? undefined : await findNewestChange(context, 'custom_emojis');
  if (isOlderThan(context, '0.75.0')) {
    const { emojis } = await client.get<{ emojis: Emoji[] }>('emoji-custom');
    const all = readIdentified<Emoji>(emojis) ?? [];
    // This reply has no date filter, so older entries are dropped here. Dates in the same ISO
    // format sort as text: "2021-03-04T05:06:07.000Z" comes after "2021-03-04T05:06:06.999Z".
    return { update: all.filter(({ _updatedAt }) => !updatedSince || _updatedAt > updatedSince) };
  }
  const { emojis = {} } = await client.get<{ emojis?: Changes }>('emoji-custom.list', { updatedSince });
  return emojis;
}

/** Loads what has changed since the last time, or all there is. */
export async function getCustomEmojis(context: ServerContext, isWhole = false) {
  const { update, remove } = await fetchChanges(context, isWhole);
  const isStored = await storeRecords(context, 'custom_emojis', byId(update), byId(remove).keys(), isWhole);
  // Where nothing was told, the store stays as it is.
  if (isStored) await setCustomEmojis(context);
}

/** Puts the stored emojis of a server into the store, under their names and aliases. */
export async function setCustomEmojis(context: ServerContext) {
  const records = await context.database.get('custom_emojis').query().fetch();
  // The server may have been left during the query, and the store belongs to the current one.
  if (!isCurrent(context)) return;
  const emojis: CustomEmojis = {};
  for (const { name, aliases, extension } of records) {
    if (!name) continue;
    for (const key of [name, ...(aliases ?? [])]) emojis[key] = { name, extension };
  }
  store.dispatch(actions.setCustomEmojis(emojis));
}
