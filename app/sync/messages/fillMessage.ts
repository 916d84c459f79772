import {
  assignFields,
  type MessageRecord,
  replaceFields,
  type ThreadMessageRecord,
  type ThreadRecord,
} from '@/database';

import { keepClearText } from '../encryption/keepClearText';
import type { MessagePayload } from './types';

/** What follows from the text, or stands in its place. */
const CONTENT = ['blocks', 'channels', 'e2e', 'editedBy', 'mentions', 'msg', 't', 'translations'];
const LOOKS = ['alias', 'avatar', 'emoji', 'groupable', 'parseUrls', 'pinned', 'role', 'tshow'];
const COUNTERS = ['dcount', 'dlm', 'drid', 'replies', 'tcount', 'tlm'];

/** What the server leaves out of a message where it has no value. Not so who starred it, which it doesn't tell everybody. */
const TOLD = [...CONTENT, ...LOOKS, ...COUNTERS];

/** These come empty where a message lacks them. */
const LISTS = ['attachments', 'reactions', 'urls'];

type Row = MessageRecord | ThreadMessageRecord | ThreadRecord;

function assignMessage(row: Row, message: MessagePayload) {
  const isOriginalWanted = row.autoTranslate === false;
  replaceFields(row, keepClearText(row, message), TOLD);
  // The user had chosen to see it as it was written.
  if (isOriginalWanted) row.autoTranslate = false;
}

/** Has a row of the room say what the server does of a message that came whole, and no more. */
export const fillMessage = (row: MessageRecord | ThreadRecord, message: MessagePayload) => {
  row.subscription.id = message.rid;
  assignMessage(row, message);
};

/** Filed under its thread, so that the room's id goes elsewhere. */
export const fillReply = (row: ThreadMessageRecord, message: MessagePayload) => {
  assignMessage(row, message);
  row.subscription.id = message.rid;
  row.rid = message.tmid as string;
};

/**
 * A room keeps a copy of its last message from when that was written or edited, which lacks what came to it later: replies,
 * translations, previews of links. Unless its text is another, what it lacks stays.
 */
export const fillLastMessage = (row: MessageRecord, copy: MessagePayload) => {
  row.subscription.id = copy.rid;
  const message = keepClearText(row, copy);
  if (message.msg !== row.msg) return replaceFields(row, message, CONTENT);
  const isEmpty = (name: string) => Array.isArray(message[name]) && !message[name].length;
  assignFields(
    row,
    Object.fromEntries(Object.entries(message).filter(([name]) => !LISTS.includes(name) || !isEmpty(name))),
  );
};
