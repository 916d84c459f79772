/*
 * Carries out what a user can choose to do with a message. Acts share one signature, so a caller
 * can run them alike and take a rejected promise as the failure. The marks in the situation hold
 * what the option's label promised, while the message may have changed since, which is why the
 * star and pin acts compare the two. Where an act both calls the client and writes a row here, the
 * call comes first, so a refusal leaves the row as it was.
 */
import type { Author } from '@/client/operations/types';
import { type MessageRecord, saveBatch } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { getPermalinkMessage } from '@/lib/rooms';
import { NavigationService } from '@/navigation/NavigationService';
import { recordedSeconds } from '@/screens/message/parts/attachmentName';
import { getMessageTranslation } from '@/screens/message/systemMessages';
import { copyText } from '@/screens/shared/copyText';
import { isCurrent, type ServerContext } from '@/sync/context';
import { isPrivateAnswer, removePrivateAnswer } from '@/sync/messages';
import { inStepAfterUnread } from '@/sync/messages/roomKnowledge';
import { getSubscriptionByRoomId } from '@/sync/rooms/lookups';
import { leaveScreens } from '@/sync/rooms/openScreens';

import type { ActionHost, Situation } from './situation';

/** What an option does. It fails when the server refuses. */
export type Act = (context: ServerContext, situation: Situation, host: ActionHost) => Promise<void> | void;

const MESSAGE_REPORTED = '消息举报成功';

const toast = (key: TextKey) => AppEventEmitter.emit('Toast', { message: i18n.t(key) });

export const replyInThread: Act = (_, { message }, { replyInit }) => replyInit(message, true);

export const quote: Act = (_, { message }, { replyInit }) => replyInit(message, false);

export const copyPermalink: Act = async (context, { message, room }) => {
  // The stored subscription is preferred for the link; the room passed in serves when none is
  // stored.
  const known = (await getSubscriptionByRoomId(context, room.rid)) ?? room;
  const link = getPermalinkMessage(context.server, known, message.id);
  await copyText(link, i18n.t('Permalink_copied_to_clipboard'));
};

export const startDiscussion: Act = (_, { message, room }) =>
  NavigationService.navigate('CreateDiscussionView', { message: message as MessageRecord, channel: room });

export const showReadReceipts: Act = (_, { message }) =>
  NavigationService.navigate('ReadReceiptsView', { messageId: message.id });

export async function copyWords(message: Situation['message']) {
  const [first] = message.attachments ?? [];
  // Where recordedSeconds finds a length, the description is not taken as a caption. The test is
  // against undefined because a length of 0 is still a length.
  const caption = first && recordedSeconds(first) === undefined ? first.description : undefined;
  // An empty caption falls through to the message text as well, which ?? would not do.
  const words = caption || message.msg;
  // What is on the clipboard is worth more than nothing.
  if (words) await copyText(words);
}

export const copyMessage: Act = (_, { message }) => copyWords(message);

export const markUnread: Act = async (context, { message, room }) => {
  await context.client.markAsUnread({ messageId: message.id });
  const stored = await getSubscriptionByRoomId(context, room.rid);
  // The user may have changed servers during the two waits; then neither the database nor the
  // navigation is touched.
  if (!isCurrent(context)) return;
  if (stored) {
    // WatermelonDB wants a prepared update to be batched at once, so it is prepared inside the
    // callback of saveBatch and not before.
    const mark = () =>
      stored.prepareUpdate((row) => void (row.lastOpen = inStepAfterUnread(row.lastOpen, message.ts)));
    // The server has already taken the mark, so a failed local write is swallowed and the room is
    // still left.
    await saveBatch(context.database, () => [mark()]).catch(() => {});
  }
  // Beside the rooms list it would be read again with the next message.
  leaveScreens([room.rid ?? '']);
  // This comes after leaveScreens, and also when no subscription is stored.
  NavigationService.navigate('RoomsListView');
};

/**
 * The client is given the state before the change: false asks for a star, true takes it away.
 */
export const toggleStar: Act = async ({ client }, { message, marks: { isStarred } }) => {
  // Another device may have done it meanwhile.
  if (Boolean(message.starred) === isStarred) await client.toggleStarMessage(message.id, isStarred);
  // Also said when no call was needed, since the message is then already as the label promised.
  toast(isStarred ? 'Message_unstarred' : 'Message_starred');
};

export const togglePin: Act = async ({ client }, { message, marks: { isPinned } }) => {
  // A colleague may have done it meanwhile.
  if (Boolean(message.pinned) === isPinned) await client.togglePinMessage(message.id, isPinned);
};

/**
 * Switches one message between original and translation. With isTranslated true just the row is
 * written; otherwise a translation is asked for first, unless the message already has one in the
 * room's language.
 */
export const toggleTranslation: Act = async ({ client, database }, { message, room, marks }) => {
  const isWanted = !marks.isTranslated;
  const language = room.autoTranslateLanguage ?? '';
  if (isWanted && !getMessageTranslation(message, language)) {
    const { id: _id, u, msg } = message;
    // It comes with the message, which the server sends to everybody anew.
    await client.translateMessage({ _id, rid: room.rid ?? '', u: u as Author, msg: msg ?? '' }, language);
  }
  await saveBatch(database, () => [
    (message as MessageRecord).prepareUpdate((row) => {
      // The choice is kept on the message itself, so other messages in the room are not affected.
      row.autoTranslate = isWanted;
      row._updatedAt = new Date();
    }),
  ]);
};

export const reportMessage: Act = async ({ client }, { message }) => {
  await client.reportMessage(message.id);
  // Reached when the server has accepted the report; a refusal rejects before this and goes to the
  // caller.
  showErrorAlert(MESSAGE_REPORTED, i18n.t('Message_Reported'));
};

/** The server tells everybody, this device too, that the message is gone. */
export const deleteMessage: Act = async (context, { message, room }) => {
  // A private answer is removed through its own function, and the client's deleteMessage is not
  // called for it.
  if (isPrivateAnswer(message)) return removePrivateAnswer(context, message);
  await context.client.deleteMessage(message.id, room.rid ?? '');
};
