import type { SubscriptionRecord } from '@/database';
import type { RowMessage } from '@/screens/message/MessageContext';
import { getMessageTranslation } from '@/screens/message/systemMessages';
import type { Settings, User } from '@/store/types';

/** What the user may do in the room, as far as an option depends on it. */
export const PERMISSIONS = ['delete-message', 'force-delete-message', 'pin-message'] as const;
export type Granted = Partial<Record<(typeof PERMISSIONS)[number], boolean>>;

/** What can be put on a message and taken off it again. Others may do so while the options are in sight. */
export type Marks = {
  isStarred: boolean;
  isPinned: boolean;
  /** The row shows other words than those that were written. */
  isTranslated: boolean;
};

export const findMarks = (message: RowMessage, room: Partial<SubscriptionRecord>): Marks => ({
  isStarred: Boolean(message.starred),
  isPinned: Boolean(message.pinned),
  isTranslated: Boolean(message.autoTranslate && getMessageTranslation(message, room.autoTranslateLanguage)),
});

/** All that decides which options a message has. */
export type Situation = {
  message: RowMessage;
  /** As the options name them: a press does what was to be read there. */
  marks: Marks;
  room: Partial<SubscriptionRecord>;
  /** Set where the screen shows a thread. */
  tmid?: string;
  user: Partial<User>;
  /** The user may not write in the room. */
  isReadOnly: boolean;
  /** The user looks into a room without being a member. */
  isPreview: boolean;
  settings: Settings;
  granted: Granted;
};

/** What the room's screen does for the options. */
export type ActionHost = {
  /** Begins an answer in the composer: in the message's thread, or as a quote. */
  replyInit: (message: RowMessage, inThread: boolean) => void;
  /** Lets the user choose an emoji. */
  reactionInit: (message: RowMessage) => void;
  onReactionPress: (emoji: string, messageId: string) => void;
};
