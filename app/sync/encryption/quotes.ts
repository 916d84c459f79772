import { type Attachment, type PersonRef, readAttachments, readPerson, readTime } from '@/database';
import { E2E_STATUS, isUnreadable } from '@/lib/e2e';
import { messageWords } from '@/lib/messageWords';
import { findMessageId } from '@/lib/rooms';

import type { ServerContext } from '../context';
import { findCopies, type Stored } from '../messages/messageTables';
import type { MessagePayload } from '../messages/types';

/** A link without words to the message that is quoted. Where the server can read it, it hangs the quote on the message. */
const QUOTE_LINK = /\[\s*\]\(([^)\s]+)\)/g;
/** What the server quotes of a message that it can't read. */
const CIPHER = /^[A-Za-z\d+/]{60,}={0,2}$/;

type Quoted = Pick<Stored, 'msg' | 'attachments' | 'ts' | 'u'> & { t?: string | null; blocks?: unknown };
type Quoting = { msg?: string | null; t?: unknown; e2e?: unknown; attachments?: unknown };

/** Only the link is known so far, not what was written there. */
const isBare = ({ message_link, author_name }: Attachment) => !!message_link && !author_name;

const attachmentsOf = ({ attachments }: Quoting): Attachment[] => readAttachments(attachments) ?? [];

/** Answers a message that was decrypted with an attachment for each message that its text quotes. */
function linkQuotes<M extends Quoting>(message: M): M {
  if (message.e2e !== E2E_STATUS.DONE) return message;
  const attachments = attachmentsOf(message);
  const links = new Set(Array.from((message.msg ?? '').matchAll(QUOTE_LINK), ([, link]) => link!));
  const missing = [...links].filter(
    (link) => findMessageId(link) && !attachments.some(({ message_link }) => message_link === link),
  );
  if (!missing.length) return message;
  return { ...message, attachments: [...missing.map((message_link) => ({ message_link })), ...attachments] };
}

const dropCipher = (attachment: Attachment): Attachment =>
  attachment.message_link && CIPHER.test(attachment.text ?? '')
    ? { message_link: attachment.message_link }
    : attachment;

/** Like the quotes of a server that can read the message. */
export function toQuote(message_link: string, quoted: Quoted): Attachment {
  const { attachments = [], ts, u } = quoted;
  return {
    message_link,
    text: messageWords(quoted),
    // As above the message itself.
    author_name: u?.name || u?.username || '?',
    ts: new Date(ts),
    attachments: attachments.filter((each) => !each.message_link),
  };
}

const fill = (attachments: Attachment[], quoted: Map<string, Quoted>) =>
  attachments.map((attachment) => {
    const found = isBare(attachment) && quoted.get(findMessageId(attachment.message_link!) ?? '');
    return found ? toQuote(attachment.message_link!, found) : attachment;
  });

function findBareIds(attachments: Attachment[]): string[] {
  return attachments.filter(isBare).flatMap(({ message_link }) => findMessageId(message_link!) ?? []);
}

/** Whether it quotes what was not at hand. */
export const quotesMissing = (message: Quoting) => attachmentsOf(message).some(isBare);

const toQuoted = (message: MessagePayload): Quoted | undefined => {
  const ts = readTime(message.ts);
  if (isUnreadable(message) || ts === undefined) return undefined;
  const u: PersonRef | undefined = readPerson(message.u);
  return { t: message.t, msg: message.msg ?? '', attachments: attachmentsOf(message), ts: new Date(ts), u };
};

/**
 * Hangs on messages what they quote, as far as it is at hand on this device: the server can't do so where it can't read. Of
 * the others the link stays.
 */
export async function addQuotes(
  context: ServerContext,
  messages: MessagePayload[],
): Promise<MessagePayload[]> {
  const linked = messages.map((message) => {
    const withLinks = linkQuotes(message);
    const attachments = attachmentsOf(withLinks).map(dropCipher);
    return attachments.some(isBare) ? { ...withLinks, attachments } : message;
  });
  const wanted = new Set(linked.flatMap((message) => findBareIds(attachmentsOf(message))));
  if (!wanted.size) return messages;

  const quoted = new Map<string, Quoted>();
  for (const row of await findCopies(context, [...wanted])) if (!isUnreadable(row)) quoted.set(row.id, row);
  for (const message of messages) {
    const found = wanted.has(message._id) && toQuoted(message);
    if (found) quoted.set(message._id, found);
  }
  return linked.map((message) =>
    quotesMissing(message) ? { ...message, attachments: fill(attachmentsOf(message), quoted) } : message,
  );
}

/** The quotes that were found once stay, though the server, which doesn't know them, sends the message without. */
export function keepQuotes(stored: Quoting | undefined, message: MessagePayload): MessagePayload {
  const linked = linkQuotes(message);
  const attachments = attachmentsOf(linked);
  if (!attachments.some(isBare)) return message;
  const known = new Map(
    (stored ? attachmentsOf(stored) : [])
      .filter((each) => each.message_link && !isBare(each))
      .map((each) => [each.message_link, each]),
  );
  return {
    ...linked,
    attachments: attachments.map((each) => (isBare(each) && known.get(each.message_link)) || each),
  };
}

/** Fetches what messages quote that is not on this device. Until then, or where the user may not read it, the link shows. */
export async function fetchQuotes(
  context: ServerContext,
  messageIds: string[],
  fetchOne: (id: string) => Promise<MessagePayload | undefined>,
): Promise<void> {
  if (!messageIds.length) return;
  const rows = await findCopies(context, messageIds);
  const wanted = new Set(rows.flatMap(({ attachments = [] }) => findBareIds(attachments)));
  const quoted = new Map<string, Quoted>();
  for (const id of wanted) {
    const message = await fetchOne(id);
    const found = message && toQuoted(message);
    if (found) quoted.set(id, found);
  }
  if (!quoted.size) return;
  await context.database.write(async () => {
    const present = await findCopies(context, messageIds);
    await context.database.batch(
      present
        .filter(({ attachments = [] }) => findBareIds(attachments).some((id) => quoted.has(id)))
        .map((row) => row.prepareUpdate(() => void (row.attachments = fill(row.attachments ?? [], quoted)))),
    );
  });
}
