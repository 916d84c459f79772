import { Q } from '@nozbe/watermelondb';

import type { ServerContext } from '../context';
import { keepClearText } from '../encryption/keepClearText';
import { type Head, isRemoved, titleToKeep, TITLE_OF_REMOVED } from './lookups';
import { getNews } from './MessageNews';
import type { MessagePayload } from './types';

/** What threads hang on, as it is stored. */
async function findHeads({ database }: ServerContext, rid: string, ids: string[]) {
  if (!ids.length) return new Map<string, Head>();
  const isHead = Q.and(Q.where('id', Q.oneOf(ids)), Q.where('rid', rid));
  const stored = await Promise.all([
    database.get('threads').query(isHead).fetch(),
    database.get('messages').query(isHead).fetch(),
  ]);
  return new Map<string, Head>(stored.flat().map((row) => [row.id, row]));
}

/**
 * The server doesn't say of a reply what its thread is called; its row in the room does, as soon as it stands there. Names the
 * replies among what is told, and those that are stored anew: what was changed or deleted is to be read nowhere. To be called
 * in a database write, before another change of them is prepared.
 */
export async function nameThreads(
  context: ServerContext,
  rid: string,
  messages: MessagePayload[],
  removedIds: string[],
): Promise<void> {
  const news = getNews(context);
  const told = new Map(messages.map((message) => [message._id, message]));
  const removed = new Set(removedIds);
  const unnamed = messages.filter(({ tmid, tmsg }) => tmid && !tmsg);
  const changed = messages.filter((message) => message.tlm || isRemoved(message));
  const stored = await findHeads(context, rid, [
    ...unnamed.map(({ tmid }) => tmid as string),
    ...changed.map(({ _id }) => _id),
  ]);
  const findTitle = (id: string) => {
    const message = told.get(id);
    const before = removed.has(id) ? undefined : stored.get(id);
    const head = message ? (keepClearText(before, message) as unknown as Head) : before;
    if (head) return titleToKeep(head);
    return news.isDeleted(id) ? TITLE_OF_REMOVED : undefined;
  };
  for (const reply of unnamed) {
    const title = findTitle(reply.tmid as string);
    if (title !== undefined) reply.tmsg = title;
  }

  const titles = new Map<string, string | undefined>(removedIds.map((id) => [id, TITLE_OF_REMOVED]));
  for (const { _id } of changed) {
    const before = stored.get(_id);
    const title = findTitle(_id);
    // With each new reply the whole first message is told again.
    if (!before || titleToKeep(before) !== title) titles.set(_id, title);
  }
  if (!titles.size) return;
  const replies = await context.database
    .get('messages')
    .query(Q.where('rid', rid), Q.where('tmid', Q.oneOf([...titles.keys()])))
    .fetch();
  const others = replies.filter(({ id }) => !told.has(id) && !removed.has(id));
  await context.database.batch(
    others.map((reply) => reply.prepareUpdate((row) => void (row.tmsg = titles.get(row.tmid!) ?? null))),
  );
}
