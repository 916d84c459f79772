import type { Attachment, PersonRef } from '@/database';

import type { RowMessage } from '../MessageContext';

/** What a row finds out about its message, for the parts that draw it. */
export type RowFacts = {
  message: RowMessage;
  /** Who wrote it, as they are called now. */
  author?: PersonRef;
  /** The message's text, translated where that is wanted. */
  text: string;
  /** The text is no message's but the names of files, without markup. */
  isNames?: boolean;
  /** An app's buttons and the like stand in place of the text. */
  hasBlocks: boolean;
  /** What hangs on it, quotes in the words of the quoted message. */
  attachments?: Attachment[];
  isOwn: boolean;
  /** The first of a group: it shows who wrote it. */
  isHeader: boolean;
  /** A line that the server wrote. */
  isInfo: boolean;
  /** This device can't read it. */
  isEncrypted: boolean;
  /** It holds nothing that this app can draw. */
  isUnshown: boolean;
  isIgnored: boolean;
  /** A reply in a thread, among the messages of its room. */
  isReply: boolean;
  /** It says which thread it belongs to. */
  isThreadNamed: boolean;
  isPending: boolean;
  hasFailed: boolean;
};
