import { type Attachment, findRecords, recordVersion } from '@/database';
import { isUnreadable } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { findMessageId } from '@/lib/rooms';

import type { ServerContext } from '../context';
import { toQuote } from '../encryption/quotes';
import { findCopies, type Stored, TABLES } from './messageTables';

type Quoting = { attachments?: Attachment[]; subscription?: { id?: string | null } };

const findQuotedId = ({ message_link }: Attachment) => (message_link && findMessageId(message_link)) || '';

/** What was quoted once stays in memory, so that the quote never shows other words first. */
const quotedIn = oneFor((_: ServerContext) => new Set<Stored>());

/** A quoted message as far as it is in memory, in the same room or in another that is the user's. */
function recall(context: ServerContext, id: string, rid: unknown): Stored | undefined {
  const { database } = context;
  for (const [table] of TABLES) {
    const row = database.recall(table, id);
    const home = row?.subscription.id;
    if (!row || !home || (home !== rid && !database.recall('subscriptions', home))) continue;
    quotedIn(context).add(row);
    return row;
  }
  return undefined;
}

/** Reads quoted messages into memory: all that are asked for in one moment together. */
const remember = oneFor((context: ServerContext) => {
  let wanted = new Set<string>();
  let job: Promise<unknown> | undefined;

  async function read() {
    await Promise.resolve();
    const ids = [...wanted];
    wanted = new Set();
    job = undefined;
    const rows = await findCopies(context, ids);
    for (const row of rows) quotedIn(context).add(row);
    const rooms = rows.flatMap(({ subscription }) => subscription.id ?? []);
    await findRecords(context.database.get('subscriptions'), new Set(rooms));
  }

  return (ids: string[]) => {
    for (const id of ids) wanted.add(id);
    return (job ??= read());
  };
});

const quote = (attachment: Attachment, row: Stored): Attachment => {
  const { message_link, author_name, ts, ...words } = toQuote(attachment.message_link!, row);
  return { message_link, author_name, ts, ...(!isUnreadable(row) && words) };
};

const nothing = () => () => {};

/**
 * What hangs on a message, as it is now. Whoever quotes another could have had it say anything: where the quoted message is
 * stored here, its own words and author show.
 */
export function followAttachments(
  context: ServerContext | undefined,
  { attachments, subscription }: Quoting,
): { read(): Attachment[] | undefined; subscribe(onChange: () => void): () => void } {
  // Most messages quote none, and are to cost nothing.
  if (!context || !attachments?.some(({ message_link }) => message_link)) {
    return { read: () => attachments, subscribe: nothing };
  }
  const ids = attachments.map(findQuotedId);
  const find = () => ids.map((id) => (id ? recall(context, id, subscription?.id) : undefined));
  let version = '';
  let shown = attachments;
  return {
    read() {
      const rows = find();
      const found = rows.map((row) => (row ? row.table + recordVersion(row) : '')).join();
      if (found !== version) shown = attachments.map((each, at) => (rows[at] ? quote(each, rows[at]) : each));
      version = found;
      return shown;
    },
    subscribe(onChange) {
      const rows = find();
      const missing = ids.filter((id, at) => id && !rows[at]);
      if (missing.length) remember(context)(missing).then(onChange, logError);
      return context.database.experimentalSubscribe(
        TABLES.map(([table]) => table),
        onChange,
      );
    },
  };
}
