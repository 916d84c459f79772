/*
 * Lists what can be done with a message and picks what fits a given situation. Each entry joins
 * its label, its icon and the names of its events with a test for whether it is offered and the
 * act that carries it out. Labels, icons and events are functions of the situation, because some
 * turn round once a message is starred, pinned or translated. findMessageOptions filters the list
 * and keeps its order, so the order here is what the user sees.
 */
import type { TextKey } from '@/i18n';
import { E2E_MESSAGE_TYPE } from '@/lib/e2e';
import { events } from '@/lib/log';
import { isBlocked } from '@/lib/rooms';
import { isPrivateAnswer } from '@/sync/messages';
import type { GlyphName } from '@/ui/CustomIcon';

import * as acts from './acts';
import { canDelete } from './canDelete';
import type { Situation } from './situation';

type MessageOption = {
  /**
   * A key and not a text, so whoever shows the option has to translate it.
   */
  title: (situation: Situation) => TextKey;
  icon: (situation: Situation) => GlyphName;
  danger?: boolean;
  event?: (situation: Situation) => string;
  failureEvent?: string;
  /**
   * Not asked for a private answer, where isLocal alone decides.
   */
  isOffered: (situation: Situation) => boolean;
  /** Can also be done with what the server knows nothing of. */
  isLocal?: true;
  /** Asked before it is done. */
  question?: TextKey;
  act: acts.Act;
};

const always = () => true;
/**
 * Replying and quoting need a room that takes messages: not read-only, not merely previewed and
 * not blocked.
 */
const canWrite = ({ room, isReadOnly, isPreview }: Situation) =>
  !isReadOnly && !isPreview && !isBlocked(room);
/**
 * The first check matters: without an author the comparison alone would hold, since undefined
 * differs from the user's id.
 */
const isByOther = ({ message, user }: Situation) => Boolean(message.u) && message.u?._id !== user.id;

/** In the order in which the sheet shows them. */
const OPTIONS: MessageOption[] = [
  {
    title: () => 'Reply_in_Thread',
    icon: () => 'threads',
    event: () => events.ROOM_MSG_ACTION_REPLY,
    isOffered: canWrite,
    act: acts.replyInThread,
  },
  {
    title: () => 'Quote',
    icon: () => 'quote',
    event: () => events.ROOM_MSG_ACTION_QUOTE,
    isOffered: canWrite,
    act: acts.quote,
  },
  {
    title: () => 'Permalink',
    icon: () => 'link',
    event: () => events.ROOM_MSG_ACTION_PERMALINK,
    failureEvent: events.ROOM_MSG_ACTION_PERMALINK_F,
    isOffered: always,
    act: acts.copyPermalink,
  },
  {
    title: () => 'Start_a_Discussion',
    icon: () => 'discussions',
    event: () => events.ROOM_MSG_ACTION_DISCUSSION,
    isOffered: always,
    act: acts.startDiscussion,
  },
  {
    title: () => 'Mark_unread',
    icon: () => 'flag',
    event: () => events.ROOM_MSG_ACTION_UNREAD,
    failureEvent: events.ROOM_MSG_ACTION_UNREAD_F,
    isOffered: isByOther,
    act: acts.markUnread,
  },
  {
    title: () => 'Copy',
    icon: () => 'copy',
    event: () => events.ROOM_MSG_ACTION_COPY,
    isOffered: always,
    isLocal: true,
    act: acts.copyMessage,
  },
  {
    // Title, icon and event read the same mark as toggleStar, so what the label says is what the
    // act does.
    title: ({ marks }) => (marks.isStarred ? 'Unstar' : 'Star'),
    icon: ({ marks }) => (marks.isStarred ? 'star-filled' : 'star'),
    event: ({ marks }) => (marks.isStarred ? events.ROOM_MSG_ACTION_UNSTAR : events.ROOM_MSG_ACTION_STAR),
    failureEvent: events.ROOM_MSG_ACTION_STAR_F,
    isOffered: ({ settings }) => Boolean(settings.Message_AllowStarring),
    act: acts.toggleStar,
  },
  {
    title: ({ marks }) => (marks.isPinned ? 'Unpin' : 'Pin'),
    icon: () => 'pin',
    event: () => events.ROOM_MSG_ACTION_PIN,
    failureEvent: events.ROOM_MSG_ACTION_PIN_F,
    // The server must allow pinning at all, and this user must have the right to it; either one
    // alone is not enough.
    isOffered: ({ settings, granted }) => Boolean(settings.Message_AllowPinning && granted['pin-message']),
    act: acts.togglePin,
  },
  {
    title: () => 'Read_Receipt',
    icon: () => 'info',
    isOffered: ({ settings }) => Boolean(settings.Message_Read_Receipt_Store_Users),
    act: acts.showReadReceipts,
  },
  {
    // isTranslated also decides the act's direction: View_Original writes the row without asking
    // for a translation.
    title: ({ marks }) => (marks.isTranslated ? 'View_Original' : 'Translate'),
    icon: () => 'language',
    // The server translates: it would be given the clear text of what it must not read.
    isOffered: (situation) =>
      Boolean(situation.room.autoTranslate) &&
      isByOther(situation) &&
      situation.message.t !== E2E_MESSAGE_TYPE,
    act: acts.toggleTranslation,
  },
  {
    title: () => 'Report',
    icon: () => 'warning',
    danger: true,
    event: () => events.ROOM_MSG_ACTION_REPORT,
    failureEvent: events.ROOM_MSG_ACTION_REPORT_F,
    isOffered: always,
    act: acts.reportMessage,
  },
  {
    // For a private answer canDelete is passed over, so neither a read-only room nor the time
    // limit keeps it from being removed.
    title: () => 'Delete',
    icon: () => 'delete',
    danger: true,
    event: () => events.ROOM_MSG_ACTION_DELETE,
    failureEvent: events.ROOM_MSG_ACTION_DELETE_F,
    isOffered: canDelete,
    isLocal: true,
    question: 'You_will_not_be_able_to_recover_this_message',
    act: acts.deleteMessage,
  },
];

/**
 * An entry without isLocal yields undefined for a private answer and is dropped, which leaves Copy
 * and Delete. For other messages isLocal has no say.
 */
export const findMessageOptions = (situation: Situation) =>
  OPTIONS.filter(({ isOffered, isLocal }) =>
    isPrivateAnswer(situation.message) ? isLocal : isOffered(situation),
  );
